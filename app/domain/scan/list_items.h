#pragma once
#include "data/api/dictionary_api.h"

/// Blanks out the names of the columns above a list, such as 単語|読み|意味, without moving the
/// rest.
QStringList withoutHeader(QStringList lines);

/// Texts between blanks and punctuation that may be a single word, as in lists: 生年月日, or 親子丼
/// in 親子丼 650円, but not the sentence 鹿の角。 Kana after a blank or comma may be the reading,
/// as in 背筋 はいきん; `end` includes it.
QList<TermSpan> listItems(const QStringList &lines);

/// Adds what the items may be if text recognition took a letter for a similar one: 牛丼 for 牛井.
QList<TermSpan> withSimilarLetters(const QList<TermSpan> &items);

/// Replaces the parts that the server has found in these words, such as 生 and 年月日.
SegmentResponse withWholeWords(SegmentResponse segments, const QList<TermSpan> &words);
