#pragma once
#include "list_items.h"
#include "written_readings.h"

/// What the dictionary has for the items of a text.
using EntriesByItem = Keyed<QList<DictionaryResult>>;

/// The items of a text that are words, whatever else they consist of: 生年月日, or 親子丼 in
/// 親子丼 650円.
struct ListedWords {
    bool isList;            // most items are words
    QList<TermSpan> items;  // those that are only readings have no term
    QList<WrittenReadings::Reading> readings;
};
ListedWords listedWords(const ItemRows &rows, const EntriesByItem &entries, bool mayBeList);

/// Replaces the parts that the server has found in these words, such as 生 and 年月日.
SegmentResponse withWholeWords(SegmentResponse segments, const ListedWords &listed);
