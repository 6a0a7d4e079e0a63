#pragma once
#include "game_reading_settings.h"
#include "native/game_ocr/game_messages.h"

/// The words in the order in which the learner wants to see them. Those that can't be added come last when the new ones come first.
QList<GameVocabularyRow> orderGameWords(QList<GameVocabularyRow> words, GameWordOrder by, bool unregisteredFirst, const QSet<QString> &registered);
