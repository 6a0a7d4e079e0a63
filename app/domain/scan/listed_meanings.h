#pragma once
#include "listed_words.h"

/// Tells words that sound alike by the meaning beside them: はし is 橋 in "はし bridge". `entries`
/// includes those of `meaningsBeside`.
ListedWords toldApartByMeaning(ListedWords listed, const ItemRows &rows,
    const EntriesByItem &entries, const Furigana &furigana);

/// The words of sentences that are in kana, with the readings of their base forms.
QList<TermSpan> wordsInKana(const SegmentResponse &found, const QStringList &lines);

/// Tells those apart by the translation, too: わく is 沸く in おゆがわく, 물이 끓다. `entries`
/// includes those of their readings.
SegmentResponse withWordsMeant(
    SegmentResponse found, const QStringList &lines, const EntriesByItem &entries);
