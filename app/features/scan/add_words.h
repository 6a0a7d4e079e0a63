#pragma once
#include "data/repositories/word_repository.h"

/// What became of words that were to be added.
struct AddedWords {
    int added = 0;
    int skipped = 0;  // the learner had them already
    QList<CreateWordRequest> failed = {};
};

/// Adds words one after another. They belong to the learner by then: it goes on when the page has been left or the window closed.
Task<AddedWords> addWords(WordRepository &words, QList<CreateWordRequest> wanted);
