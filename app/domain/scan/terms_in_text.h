#pragma once
#include "furigana.h"

/// The words that the server found in the text, each once: 角 is another word as かど than as つの.
/// Takes the readings that the text gives, and corrects the type of verbs where the inflected form
/// reveals it: いらない comes from 要る, いない from 居る.
QList<SegmentedTerm> termsInText(const SegmentResponse &answer, const Furigana &text);
