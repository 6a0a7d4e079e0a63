#include "voice_labels.h"
#include "settings_texts.h"

QString characterLabel(const Texts &texts, VoicevoxCharacter character) {
    switch (character) {
    case VoicevoxCharacter::zundamon: return texts.settings().voiceZundamon();
    case VoicevoxCharacter::shikokuMetan: return texts.settings().voiceShikokuMetan();
    case VoicevoxCharacter::kasukabeTsumugi: return texts.settings().voiceKasukabeTsumugi();
    case VoicevoxCharacter::amehareHau: return texts.settings().voiceAmehareHau();
    }
    return {};
}

QString voiceLabel(const Texts &texts, VoiceSettings::Character character) {
    return character ? characterLabel(texts, *character) : texts.settings().voiceOs();
}

QString koreanVoiceLabel(const Texts &texts, const QString &id) {
    if (id.isEmpty()) return texts.settings().voiceOs();
    if (id == "F1") return texts.settings().koreanVoiceSeoyeon();
    if (id == "F2") return texts.settings().koreanVoiceHarin();
    if (id == "M1") return texts.settings().koreanVoiceJihun();
    if (id == "M2") return texts.settings().koreanVoiceDoyun();
    return id.startsWith('F') ? texts.settings().koreanVoiceFemale(id.mid(1))
                              : texts.settings().koreanVoiceMale(id.mid(1));
}
