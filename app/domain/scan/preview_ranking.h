#pragma once
#include "extracted_word.h"
#include <QSet>

/// Sorts words by relevance and removes duplicates, fragments and doubtful words. `owned` are the
/// terms in the learner's collection: they stay, but come last.
QList<ExtractedWord> rerankWords(const QList<ExtractedWord> &words, const QSet<QString> &owned);

/// Removes words that neither the dictionary nor the learner's collection has.
QList<ExtractedWord> dropUnresolved(QList<ExtractedWord> words, const QSet<QString> &owned);
