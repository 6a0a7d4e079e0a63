#include "read_aloud.h"
#include "l10n/texts.h"
#include "notices.h"

Task<> ReadAloud::say(QPointer<SpokenText> spoken) {
    spoken->setPreparing(true);
    try {
        co_await player_.speak(spoken->text, spoken->sentence ? VoiceSurface::Example : VoiceSurface::Word);
    } catch (const std::exception &) {
        notices_.show(texts_.common().readAloudFailed(), Notices::Warning);
    }
    if (spoken) spoken->setPreparing(false);
}
