#pragma once
#include "data/api/dictionary_api.h"

/// The words that the server found in the lines. Corrects the type of verbs where the inflected
/// form reveals it: いらない comes from 要る, いない from 居る.
QList<SegmentedTerm> termsInText(SegmentResponse answer, const QStringList &lines);

/// Selects the dictionary entries that match the spelling of a term and, if known, its reading. For
/// a term in kana, returns a single word, whose usual spelling may have kanji. The matching
/// spelling comes first in each entry.
QList<DictionaryResult> entriesInText(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries);
