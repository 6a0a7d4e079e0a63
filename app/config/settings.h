#pragma once
#include "l10n/app_locale.h"
#include "listen_settings.h"
#include "voice_settings.h"

enum class ThemeMode { System, Light, Dark };

/// What the learner chose for the application on this device.
struct Settings {
    explicit Settings(Preferences &preferences)
        : language(
              preferences, "settings_language", {{AppLocale::ko, "ko"}, {AppLocale::en, "en"}}),
          themeMode(preferences, "settings_theme_mode",
              {{ThemeMode::System, "system"}, {ThemeMode::Light, "light"},
                  {ThemeMode::Dark, "dark"}}),
          keepScreenOn(preferences, "settings_keep_screen_on", false),
          romajiKana(preferences, "settings_romaji_kana", true),
          voices(preferences),
          listen(preferences) {}

    /// Whether searching turns romaji into kana. In Korean it always does.
    bool romajiKanaEnabled() const {
        return language.value() == AppLocale::ko || romajiKana.value();
    }
    /// The language in which meanings are read aloud.
    QString meaningSpeechLang() const {
        return language.value() == AppLocale::en ? "en-US" : "ko-KR";
    }

    Setting<AppLocale> language;
    Setting<ThemeMode> themeMode;
    Setting<bool> keepScreenOn, romajiKana;
    VoiceSettings voices;
    ListenSettings listen;
};
