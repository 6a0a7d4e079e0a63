#pragma once
#include "practice_scope.h"
#include "word_repository.h"
#include "wordbook_repository.h"

/// All words that practice and listening may take. The repositories must live as long as `owner`.
Task<QList<WordResponse>> loadScopedWordPool(
    QObject &owner, PracticeScope scope, WordRepository &words, WordbookRepository &wordbooks);

/// The dictionary's entries from which the words were made: examples are asked for with them.
QStringList entriesOf(const QList<WordResponse> &words);
