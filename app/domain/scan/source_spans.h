#pragma once
#include "data/api/dictionary_api.h"

/// A part of a line: from `start` up to `end`.
struct SourceRange {
    VALUE(SourceRange)
    QML_VALUE_TYPE(sourceRange)
    FIELD(int, start);
    FIELD(int, end);
};

/// Where words stand in a text.
struct SourceSpanIndex {
    QList<QList<SourceRange>> lines;  // for each line its parts in order; none touch each other
    QStringList unmatched;            // words that are nowhere in the text as they are
};

/// Finds the terms in the lines. `spans` are the places that the server told when it cut the text
/// into words.
SourceSpanIndex buildSourceSpans(
    const QStringList &lines, const QStringList &terms, const QList<TermSpan> &spans);
