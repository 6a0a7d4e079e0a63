#pragma once
#include "data/api/dictionary_api.h"

/// Selects the dictionary entries that match the spelling of a term and, if known, its reading. For
/// a term in kana, returns a single word, whose usual spelling may have kanji. The matching
/// spelling comes first in each entry.
QList<DictionaryResult> matchingEntries(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries);

/// For a term in kana, all words that are as likely as that one, or would be if they were taught so
/// many levels earlier.
QList<DictionaryResult> likeliestEntries(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries, int levels = 0);

/// The part of speech of a verb, as far as its form in a text tells how it inflects.
QString typeOfVerb(const QString &base, const QString &written);

/// Whether a word is also said as this part of speech, where that distinguishes words.
bool hasPartOfSpeech(const DictionaryResult &entry, const QString &pos);
