#include "game_ocr_status.h"

GameNote::Value GameOcrStatus::askBlock() const {
    using namespace GameNote;
    const bool isHostInTheWay = isHostBusy && !hasProfile;
    if (asksByItself) return isAsked() ? AiReading : isAsking || isHostInTheWay ? Busy : None;
    if (!canAsk) return AiSetupRequired;
    if (hasProfile ? isAsking : isAsked()) return AiReading;
    if (isPreparing || (isHostInTheWay && !isLive)) return Busy;
    if (hasProfile) return None;
    if (isLive) return AiStopFirst;
    return hasPicture ? None : RegionMissing;
}
