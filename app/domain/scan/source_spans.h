#pragma once
#include "data/api/dictionary_api.h"

/// Part of a line, from `start` up to `end`.
struct SourceRange {
    VALUE(SourceRange)
    QML_VALUE_TYPE(sourceRange)
    FIELD(int, start);
    FIELD(int, end);
};

/// Positions of words in a text.
struct SourceSpanIndex {
    QList<QList<SourceRange>> lines;  // by line: sorted, without overlaps
    QStringList unmatched;            // words that don't occur literally
};

/// Without what the server places outside of the lines.
QList<TermSpan> spansWithin(const QStringList &lines, QList<TermSpan> spans);

/// Locates the terms in the lines. `spans` are the positions that the server returned.
SourceSpanIndex buildSourceSpans(
    const QStringList &lines, const QStringList &terms, const QList<TermSpan> &spans);
