#pragma once
#include "extracted_word.h"
#include <QSet>

/// Puts the words that are worth most first and drops repeats, pieces of longer words and doubtful
/// ones. `owned` are the terms that the learner has already: they stay, but come last.
QList<ExtractedWord> rerankWords(const QList<ExtractedWord> &words, const QSet<QString> &owned);

/// Keeps what the dictionary knows or the learner has.
QList<ExtractedWord> dropUnresolved(QList<ExtractedWord> words, const QSet<QString> &owned);
