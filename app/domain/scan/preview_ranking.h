#pragma once
#include "extracted_word.h"

/// Sorts words by relevance and removes duplicates, fragments and doubtful words. Those that the
/// learner has stay, but come last.
QList<ExtractedWord> rerankWords(const QList<ExtractedWord> &words);

/// Removes words that neither the dictionary nor the learner's collection has.
QList<ExtractedWord> dropUnresolved(QList<ExtractedWord> words);
