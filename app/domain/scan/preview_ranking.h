#pragma once
#include "extracted_word.h"

/// Sorts words by relevance and removes duplicates, fragments and doubtful words. Those that the
/// learner has stay, but come last.
QList<ExtractedWord> rerankWords(const QList<ExtractedWord> &words);

/// Removes words that neither the dictionary nor the learner's collection has.
QList<ExtractedWord> dropUnresolved(QList<ExtractedWord> words);

/// Whether a word found in an image may not stand there: what is misread often becomes a rare word
/// or a single kanji. `unclear` are the characters that may be misread.
bool mayBeMisread(const ExtractedWord &word, const QString &unclear);
