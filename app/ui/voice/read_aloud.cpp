#include "read_aloud.h"
#include "common_texts.h"

Task<> ReadAloud::say(QPointer<SpokenText> spoken) {
    spoken->setPreparing(true);
    emit player_.needed();
    try {
        const Task<> speech = co_await player_.speak(spoken->text, "ja-JP",
            spoken->sentence ? VoiceSurface::Example : VoiceSurface::Word, spoken->reading,
            spoken->start());
        if (spoken) spoken->setPreparing(false);
        co_await speech;
    } catch (const std::exception &) {
        if (spoken) spoken->setPreparing(false);
        ui_.warn(CommonTexts(ui_.texts).readAloudFailed());
    }
}
