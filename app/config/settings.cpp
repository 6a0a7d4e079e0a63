#include "settings.h"

// In the headers, each file that includes them would compile all settings again.

VoiceSettings::VoiceSettings(Preferences &preferences) : SettingGroup(preferences) {}

ListenSettings::ListenSettings(Preferences &preferences) : SettingGroup(preferences) {}

Settings::Settings(Preferences &preferences)
    : SettingGroup(preferences), voices(preferences), listen(preferences) {}
