#pragma once
#include "data/api/dictionary_api.h"
#include "extracted_word.h"

/// The word that a term of a text is, among the entries that the dictionary gave for it. `language`
/// is that of the meaning.
ExtractedWord toExtractedWord(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries, const QString &language);

/// How well a dictionary form fits an inflected term. `forms` are what the term may be in a
/// dictionary, itself first: see buildNormalizedLookupForms().
int scoreDictionaryCandidate(
    const QStringList &forms, const QString &word, const QString &reading, qsizetype entryIndex);
