#pragma once
#include "practice_scope.h"
#include "word_repository.h"
#include "wordbook_repository.h"

/// Loads all words in the scope. The repositories must outlive `owner`.
Task<QList<WordResponse>> loadScopedWordPool(
    QObject &owner, PracticeScope scope, WordRepository &words, WordbookRepository &wordbooks);

/// Loads enough words in the scope for a random choice of `count`, since there may be many. The
/// server chooses among all active words; of a wordbook, a few pages at random places are loaded.
Task<QList<WordResponse>> loadWordsToChoose(QObject &owner, PracticeScope scope, int count,
    WordRepository &words, WordbookRepository &wordbooks);

/// IDs of the words' dictionary entries, for requesting examples.
QStringList entriesOf(const QList<WordResponse> &words);
