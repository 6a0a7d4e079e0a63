#pragma once
#include "setting.h"

/// How words are read out when the learner just listens.
struct ListenSettings {
    explicit ListenSettings(Preferences &preferences)
        : sessionWordCount(preferences, "settings_listen_session_word_count", 20),
          wordRepeats(preferences, "settings_listen_word_repeats", 1),
          meaningRepeats(preferences, "settings_listen_meaning_repeats", 1),
          exampleRepeats(preferences, "settings_listen_example_repeats", 1),
          speechRate(preferences, "settings_listen_speech_rate", 0.45),
          gapSeconds(preferences, "settings_listen_gap_seconds", 1.0) {}

    Setting<int> sessionWordCount, wordRepeats, meaningRepeats, exampleRepeats;
    Setting<double> speechRate, gapSeconds;
};
