#pragma once
#include "extracted_word.h"

/// Sorts words by relevance and removes duplicates, fragments and doubtful words. Those that the
/// learner has stay, but come last.
QList<ExtractedWord> rerankWords(const QList<ExtractedWord> &words);

/// Removes words that neither the dictionary nor the learner's collection has.
QList<ExtractedWord> dropUnresolved(QList<ExtractedWord> words);

/// Whether the text may have another word there, so that this one is offered but not selected: one
/// that sounds alike, or in an image one that looks alike. What is misread often becomes a rare
/// word or a single kanji.
bool isGuess(const ExtractedWord &word);
