#include "voice_labels.h"
#include "settings_texts.h"

QString characterLabel(const Texts &texts, VoicevoxCharacter character) {
    switch (character) {
    case VoicevoxCharacter::zundamon: return SettingsTexts(texts).voiceZundamon();
    case VoicevoxCharacter::shikokuMetan: return SettingsTexts(texts).voiceShikokuMetan();
    case VoicevoxCharacter::kasukabeTsumugi: return SettingsTexts(texts).voiceKasukabeTsumugi();
    case VoicevoxCharacter::amehareHau: return SettingsTexts(texts).voiceAmehareHau();
    }
    return {};
}

QString voiceLabel(const Texts &texts, VoiceSettings::Character character) {
    return character ? characterLabel(texts, *character) : SettingsTexts(texts).voiceOs();
}

QString koreanVoiceLabel(const Texts &texts, const QString &id) {
    if (id.isEmpty()) return SettingsTexts(texts).voiceOs();
    if (id == "F1") return SettingsTexts(texts).koreanVoiceSeoyeon();
    if (id == "F2") return SettingsTexts(texts).koreanVoiceHarin();
    if (id == "M1") return SettingsTexts(texts).koreanVoiceJihun();
    if (id == "M2") return SettingsTexts(texts).koreanVoiceDoyun();
    return id.startsWith('F') ? SettingsTexts(texts).koreanVoiceFemale(id.mid(1))
                              : SettingsTexts(texts).koreanVoiceMale(id.mid(1));
}
