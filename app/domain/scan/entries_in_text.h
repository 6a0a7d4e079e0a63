#pragma once
#include "written_readings.h"

/// The words that the server found in the text, each once: 角 is another word as かど than as つの.
/// Takes the readings that the text gives, and corrects the type of verbs where the inflected form
/// reveals it: いらない comes from 要る, いない from 居る.
QList<SegmentedTerm> termsInText(const SegmentResponse &answer, const WrittenReadings &text);

/// Selects the dictionary entries that match the spelling of a term and, if known, its reading. For
/// a term in kana, returns a single word, whose usual spelling may have kanji. The matching
/// spelling comes first in each entry.
QList<DictionaryResult> entriesInText(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries);

/// Whether a word is also said as this part of speech, where that distinguishes words.
bool isSaidAs(const DictionaryResult &entry, const QString &pos);
