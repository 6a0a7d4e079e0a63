#pragma once
#include "data/api/dictionary_api.h"
#include <functional>

/// What stands between the blanks and marks of each row: in a list the words and their readings,
/// otherwise parts of sentences. `end` includes a full stop.
using ItemRows = QList<QList<TermSpan>>;
ItemRows listItems(const QStringList &lines);

/// Whether the term stands somewhere, and nowhere but in such places.
bool standsOnly(const QString &term, const QList<TermSpan> &places,
    const std::function<bool(const TermSpan &)> &isSuch);

inline bool isSamePlace(const TermSpan &a, const TermSpan &b) {
    return a.line == b.line && a.start == b.start;
}

inline bool isIn(const TermSpan &item, const TermSpan &place) {
    return place.line == item.line && place.start >= item.start && place.end <= item.end;
}
