#pragma once
#include "l10n/app_locale.h"
#include "setting.h"

enum class ThemeMode { System, Light, Dark };

/// What the learner chose for the application on this device.
struct Settings {
    explicit Settings(Preferences &preferences)
        : language(preferences, "settings_language", {{AppLocale::ko, "ko"}, {AppLocale::en, "en"}}),
          themeMode(preferences, "settings_theme_mode", {{ThemeMode::System, "system"}, {ThemeMode::Light, "light"}, {ThemeMode::Dark, "dark"}}),
          keepScreenOn(preferences, "settings_keep_screen_on", {{false, "false"}, {true, "true"}}) {}

    Setting<AppLocale> language;
    Setting<ThemeMode> themeMode;
    Setting<bool> keepScreenOn;
};
