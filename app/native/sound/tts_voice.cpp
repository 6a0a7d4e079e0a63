/*
 * Turns the table that eSpeak NG prints into voices: each matching row becomes one, is kept if its
 * locale fits the language, and the rest is sorting.
 */
#include "tts_voice.h"
#include <QRegularExpression>

static bool speaks(const TtsVoice &voice, const QString &language) {
    // The added hyphens let only whole parts match: "en" accepts "en-us", while "e" does not.
    return (voice.locale + '-').startsWith(language + '-', Qt::CaseInsensitive);
}

QList<TtsVoice> selectableVoices(const QString &list, const QString &language) {
    static const QRegularExpression row(
        R"(^ *\d+ +(\S+) +\S+ +(\S+) +(\S+))", QRegularExpression::MultilineOption);
    QList<TtsVoice> voices;
    for (const auto &found : row.globalMatch(list)) {
        TtsVoice voice{.name = found.captured(2).replace('_', ' '),
            .locale = found.captured(1),
            .identifier = found.captured(3)};
        // based on recordings
        if (voice.identifier.startsWith("mb/")) voice.quality = TtsVoiceQuality::Enhanced;
        if (speaks(voice, language)) voices += voice;
    }
    std::ranges::sort(voices, {}, [](const TtsVoice &voice) {
        // False sorts before true, so the Enhanced voices come first.
        return std::pair(voice.quality != TtsVoiceQuality::Enhanced, voice.name);
    });
    return voices;
}
