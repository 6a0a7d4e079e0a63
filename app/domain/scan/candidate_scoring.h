#pragma once
#include "data/api/dictionary_api.h"
#include "extracted_word.h"

/// Chooses the best of the dictionary entries for a term. `language` is that of the meaning.
ExtractedWord toExtractedWord(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries, const QString &language);

/// How well a dictionary form matches an inflected term. `forms` are its possible dictionary forms
/// from `buildNormalizedLookupForms`, beginning with the term itself.
int scoreDictionaryCandidate(
    const QStringList &forms, const QString &word, const QString &reading, qsizetype entryIndex);
