#pragma once
#include "setting.h"

/// Settings of the listening session, which reads words aloud.
struct ListenSettings : SettingGroup {
    Q_OBJECT
    QML_ANONYMOUS
public:
    explicit ListenSettings(Preferences &preferences);

    SETTING(int, sessionWordCount, "settings_listen_session_word_count", 20);
    SETTING(int, wordRepeats, "settings_listen_word_repeats", 1);
    SETTING(int, meaningRepeats, "settings_listen_meaning_repeats", 1);
    SETTING(int, exampleRepeats, "settings_listen_example_repeats", 1);
    SETTING(double, speechRate, "settings_listen_speech_rate", 0.45);
    SETTING(double, gapSeconds, "settings_listen_gap_seconds", 1.0);
};
