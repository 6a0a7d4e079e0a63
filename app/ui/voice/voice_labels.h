#pragma once
#include "config/voice_settings.h"

class Texts;

QString characterLabel(const Texts &texts, VoicevoxCharacter character);
/// What speaks words or examples: a character, or the system's voice.
QString voiceLabel(const Texts &texts, VoiceSettings::Character character);
/// The name of a Korean voice such as "F1", or the system's voice where there is none.
QString koreanVoiceLabel(const Texts &texts, const QString &id);
