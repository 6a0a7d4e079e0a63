#pragma once
#include "data/api/dictionary_api.h"
#include "extracted_word.h"

/// The word that fits a term best among the entries that the dictionary gave for it. `language` is that of the meaning.
/// `said` is how the text reads the term, if that is known: it tells words apart that are written alike.
ExtractedWord toExtractedWord(const QString &term, QList<DictionaryResult> entries, const QString &language, const QString &said = {});

// `forms` are what a term may be in a dictionary, itself first: see buildNormalizedLookupForms().
bool shouldAllowDictionarySubstitution(const QStringList &forms, const QString &word, const QString &reading);
int scoreDictionaryCandidate(const QStringList &forms, const QString &word, const QString &reading, qsizetype entryIndex);
