#pragma once
#include "domain/game_ocr/game_messages.h"
#include "features/game_ocr/game_ocr_settings.h"

/// Sorts the words. If new words come first, those that can't be added come last. `registered` are
/// the IDs of those that the learner had when the text appeared: a word that is saved now keeps its
/// position under the pointer.
QList<GameVocabularyRow> orderGameWords(QList<GameVocabularyRow> words, GameWordOrder by,
    bool unregisteredFirst, const QSet<QString> &registered);
