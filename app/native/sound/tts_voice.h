#pragma once
#include "core/value.h"

enum class TtsVoiceQuality { Standard, Enhanced };

/// A voice that the system has for a language.
struct TtsVoice {
    VALUE(TtsVoice)
    FIELD(QString, name);
    FIELD(QString, locale);      // such as "en-us"
    FIELD(QString, identifier);  // what eSpeak NG calls it
    TtsVoiceQuality quality = TtsVoiceQuality::Standard;
};

/// The voices in a list of eSpeak NG's that speak a language such as "en-US", or "en" for any
/// country. The best come first, then by name.
QList<TtsVoice> selectableVoices(const QString &list, const QString &language);
