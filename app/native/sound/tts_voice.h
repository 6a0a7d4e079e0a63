#pragma once
#include "core/value.h"

enum class TtsVoiceQuality { Standard, Enhanced };

/// A voice of the system.
struct TtsVoice {
    VALUE(TtsVoice)
    FIELD(QString, name);
    FIELD(QString, locale);      // such as "en-us"
    FIELD(QString, identifier);  // identifier of eSpeak NG
    TtsVoiceQuality quality = TtsVoiceQuality::Standard;
};

/// Parses the output of `espeak-ng --voices` and selects the voices of a language such as "en-US",
/// or "en" for any country. Sorted by quality and name.
QList<TtsVoice> selectableVoices(const QString &list, const QString &language);
