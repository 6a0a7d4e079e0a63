#pragma once
#include "domain/game_ocr/game_messages.h"
#include "game_reading_settings.h"

/// The words in the order in which the learner wants to see them. Those that can't be added come
/// last when the new ones come first. `registered` are the terms that the learner had when the text
/// came: a word that is kept now doesn't move away under the pointer.
QList<GameVocabularyRow> orderGameWords(QList<GameVocabularyRow> words, GameWordOrder by,
    bool unregisteredFirst, const QSet<QString> &registered);
