#pragma once
#include "furigana.h"
#include "listed_words.h"

/// How kanji write a number below 100,000. Empty for zero and larger ones.
QString numberInKanji(const QString &digits);

/// Writes the numbers of words as learners know them: 十一月 for the server's １１月.
SegmentResponse withNumbersInKanji(SegmentResponse found);

/// The numbers with a counter that stand alone, in kanji and with their reading if `text` has that
/// beside them or, as in photos, directly behind them: 二人 for 2人(ふたり). `furigana` is what is
/// left of the text.
QList<TermSpan> countedIn(const QStringList &text, const Furigana &furigana);

/// Adds those that the dictionary has, if their reading or meaning tells that they are taught.
/// Otherwise only the counter is found.
void addCounted(ListedWords &listed, const QList<TermSpan> &counted, const ItemRows &rows,
    const EntriesByItem &entries, const QStringList &lines);

/// Takes the kana of tables such as "2 ふたり にほん にまい" for what they count: にほん isn't
/// Japan.
void addTableOfCounters(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines);
