#pragma once
#include "core/app_engine.h"
#include "l10n/app_locale.h"
#include "listen_settings.h"
#include "voice_settings.h"

enum class ThemeMode { System, Light, Dark };

/// The settings of the application on this device.
struct Settings : SettingGroup {
    Q_OBJECT
    Q_PROPERTY(VoiceSettings *voices READ voicesInQml CONSTANT FINAL)
    Q_PROPERTY(ListenSettings *listen READ listenInQml CONSTANT FINAL)
public:
    explicit Settings(Preferences &preferences);

    SETTING(
        AppLocale, language, "settings_language", {{AppLocale::ko, "ko"}, {AppLocale::en, "en"}});
    SETTING(ThemeMode, themeMode, "settings_theme_mode",
        {{ThemeMode::System, "system"}, {ThemeMode::Light, "light"}, {ThemeMode::Dark, "dark"}});
    SETTING(bool, keepScreenOn, "settings_keep_screen_on", false);
    SETTING(bool, romajiKana, "settings_romaji_kana", true);
    VoiceSettings voices;
    ListenSettings listen;

    /// Whether searches convert romaji to kana. Always on in Korean.
    bool romajiKanaEnabled() const {
        return language.value() == AppLocale::ko || romajiKana.value();
    }
    /// Language tag of the voice that reads meanings.
    QString meaningSpeechLang() const {
        return language.value() == AppLocale::en ? "en-US" : "ko-KR";
    }

private:
    VoiceSettings *voicesInQml() { return &voices; }
    ListenSettings *listenInQml() { return &listen; }
};

REGISTER_QML_SINGLETON(Settings, Settings)
