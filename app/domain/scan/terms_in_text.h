#pragma once
#include "furigana.h"

/// The words that the server found in the text, each once: 角 is another word as かど than as つの.
/// Takes the readings that the text gives, and corrects the type of verbs where the inflected form
/// reveals it: いらない comes from 要る, いない from 居る.
QList<SegmentedTerm> termsInText(const SegmentResponse &answer, const Furigana &text);

/// Removes those of the terms that stand nowhere any more, since others have taken their places.
void removeReplaced(SegmentResponse &found, QSet<QString> terms);
