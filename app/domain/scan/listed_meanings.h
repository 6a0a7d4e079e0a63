#pragma once
#include "listed_words.h"

/// The Korean meanings beside items in kana, by which the dictionary finds words.
QStringList koreanMeanings(const ItemRows &rows, const QStringList &lines);

/// Tells words that sound alike by the meaning beside them: はし is 橋 in "はし bridge". `entries`
/// includes those of `koreanMeanings`.
ListedWords asTranslated(ListedWords listed, const ItemRows &rows, const EntriesByItem &entries,
    const WrittenReadings &written);
