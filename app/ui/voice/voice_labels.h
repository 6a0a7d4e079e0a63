#pragma once
#include "config/voice_settings.h"

class Texts;

QString characterLabel(const Texts &texts, VoicevoxCharacter character);
/// The label of a character, or of the system's voice.
QString voiceLabel(const Texts &texts, VoiceSettings::Character character);
/// The label of a Korean voice such as "F1", or of the system's voice if `id` is empty.
QString koreanVoiceLabel(const Texts &texts, const QString &id);
