#pragma once
#include "native/sound/tts_voice.h"
#include "setting.h"

/// Downloadable Japanese voices, stored as the number of the voice.
enum class VoicevoxCharacter {
    zundamon = 3,
    shikokuMetan = 2,
    kasukabeTsumugi = 8,
    amehareHau = 10
};

/// The voice for each kind of text. Empty stands for the system's voice.
struct VoiceSettings : SettingGroup {
    Q_OBJECT
    QML_ANONYMOUS
public:
    using Character = std::optional<VoicevoxCharacter>;

    explicit VoiceSettings(Preferences &preferences);

    SETTING(Character, word, "settings_voice_word", characters());
    SETTING(Character, example, "settings_voice_example", characters());
    // a downloadable voice such as "F1"
    SETTING(QString, korean, "settings_korean_voice", koreans());
    Setting<std::optional<TtsVoice>> english{
        preferences_, "settings_tts_voice_en-US", std::nullopt};

private:
    static Setting<Character>::Names characters() {
        Setting<Character>::Names names{{std::nullopt, ""}};
        for (const auto each : {VoicevoxCharacter::zundamon, VoicevoxCharacter::shikokuMetan,
                 VoicevoxCharacter::kasukabeTsumugi, VoicevoxCharacter::amehareHau})
            names += {each, QString::number(int(each))};
        return names;
    }
    static Setting<QString>::Names koreans() {
        Setting<QString>::Names names{{"", ""}};
        for (const char *id : {"F1", "F2", "F3", "F4", "F5", "M1", "M2", "M3", "M4", "M5"})
            names.emplaceBack(id, id);
        return names;
    }
};
