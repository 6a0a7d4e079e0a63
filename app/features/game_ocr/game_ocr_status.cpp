/*
 * Derives the page's notices from a snapshot of conditions, each through a list in which the first
 * true entry wins, so the order of the entries is the rule.
 */
#include "game_ocr_status.h"
#include <algorithm>

using namespace GameNote;

/// The notice of the first condition that holds.
static GameNote::Value firstOf(std::initializer_list<std::pair<bool, GameNote::Value>> notices) {
    // Each list must end with an entry that is true, since `find` would otherwise return the end,
    // which can't be dereferenced.
    return std::ranges::find(notices, true, &std::pair<bool, GameNote::Value>::first)->second;
}

GameNote::Value GameOcrStatus::note() const {
    return firstOf({
        {profileNote != None, profileNote},
        {assistantNote != None, assistantNote},
        {!isReadable, Unreadable},
        {hasProfile, Ready},
        {true, hostNote},
    });
}

GameNote::Value GameOcrStatus::wordsNote() const {
    return firstOf({
        {lookupNote != Ready || !isLive, lookupNote},
        {isTextMissing, Empty},
        {true, Running},
    });
}

GameNote::Value GameOcrStatus::askBlock() const {
    const bool isHostInTheWay = isHostBusy && !hasProfile;
    // With `canAsk` set and no profile, preparation or `asksByItself`, a busy host during a live
    // scan yields AiStopFirst, not Busy.
    return firstOf({
        {asksByItself && isAsked(), AiReading},
        {asksByItself && (isAsking || isHostInTheWay), Busy},
        {asksByItself, None},
        {!canAsk, AiSetupRequired},
        {hasProfile ? isAsking : isAsked(), AiReading},
        {isPreparing || (isHostInTheWay && !isLive), Busy},
        {hasProfile, None},
        {isLive, AiStopFirst},
        {!hasPicture, RegionMissing},
        {true, None},
    });
}
