#pragma once
#include "listed_words.h"

/// The meanings beside items in kana, by which the dictionary finds words.
QStringList meaningsBeside(const ItemRows &rows, const QStringList &lines);

/// Tells words that sound alike by the meaning beside them: はし is 橋 in "はし bridge". `entries`
/// includes those of `meaningsBeside`.
ListedWords toldApartByMeaning(ListedWords listed, const ItemRows &rows,
    const EntriesByItem &entries, const Furigana &furigana);
