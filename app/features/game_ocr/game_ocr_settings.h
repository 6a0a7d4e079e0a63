/*
 * Ties the display choices for recognized words to stored preferences.
 */
#pragma once
#include "config/setting.h"

enum class GameWordOrder { Dictionary, Source };

/// Display settings for recognized words.
struct GameOcrSettings {
    // The keys and the names of the two orders are what is stored, so changing one would lose the
    // learner's earlier choice.
    explicit GameOcrSettings(Preferences &preferences, const QString & = {})
        : wordOrder(preferences, "game_ocr_word_order",
              {{GameWordOrder::Dictionary, "dictionary"}, {GameWordOrder::Source, "source"}}),
          unregisteredFirst(preferences, "game_ocr_unregistered_first", true),
          showRegionResults(preferences, "game_ocr_show_region_results", true) {}
    Setting<GameWordOrder> wordOrder;
    Setting<bool> unregisteredFirst, showRegionResults;
};
