/*
 * Finds where terms stand in lines, as ranges whose end is exclusive. buildSourceSpans prefers the
 * spans given for a term, searches the text if none of them is usable, and finally merges the
 * ranges of each line. A term found neither way goes to `unmatched`.
 */
#include "source_spans.h"
#include <QSet>

static bool isBefore(const SourceRange &a, const SourceRange &b) {
    return std::pair(a.start, a.end) < std::pair(b.start, b.end);
}

static QList<SourceRange> merge(QList<SourceRange> ranges) {
    std::ranges::sort(ranges, isBefore);
    QList<SourceRange> merged;
    for (const SourceRange &range : ranges) {
        // Since the ranges are sorted, comparing with the last one is enough. Touching ones join,
        // too: 0 to 2 and 2 to 4 become 0 to 4.
        if (merged.isEmpty() || range.start > merged.last().end) merged += range;
        else merged.last().end = std::max(merged.last().end, range.end);
    }
    return merged;
}

QList<TermSpan> spansWithin(const QStringList &lines, QList<TermSpan> spans) {
    for (TermSpan &span : spans) {
        // value() gives an empty string for a line that doesn't exist. Such a span becomes empty
        // and is removed below, which addFromServer needs to index `ranges`.
        const int length = int(lines.value(span.line).size());
        span.start = std::clamp(span.start, 0, length);
        span.end = std::clamp(span.end, span.start, length);
    }
    spans.removeIf([](const TermSpan &span) { return span.start == span.end; });
    return spans;
}

static bool addFromServer(
    QList<QList<SourceRange>> &ranges, const QStringList &lines, const QList<TermSpan> &spans) {
    const auto found = spansWithin(lines, spans);
    for (const TermSpan &span : found) ranges[span.line] += {span.start, span.end};
    return !found.isEmpty();
}

static bool addOccurrences(
    QList<QList<SourceRange>> &ranges, const QStringList &lines, const QString &term) {
    bool found = false;
    for (qsizetype line = 0; line < lines.size(); ++line) {
        // Goes on after each match, so ああ is found once in あああ. An empty term would loop forever;
        // buildSourceSpans skips it.
        for (qsizetype start = 0; (start = lines[line].indexOf(term, start)) >= 0;
            start += term.size()) {
            ranges[line] += {int(start), int(start + term.size())};
            found = true;
        }
    }
    return found;
}

SourceSpanIndex buildSourceSpans(
    const QStringList &lines, const QStringList &terms, const QList<TermSpan> &spans) {
    QHash<QString, QList<TermSpan>> told;
    for (const TermSpan &span : spans) told[span.term] += span;
    SourceSpanIndex index{QList<QList<SourceRange>>(lines.size()), {}};
    // Without lines, no term is reported as unmatched.
    if (lines.isEmpty()) return index;
    QSet<QString> known{""};
    for (const QString &term : terms) {
        if (known.contains(term)) continue;
        known += term;
        if (!addFromServer(index.lines, lines, told.value(term)) &&
            !addOccurrences(index.lines, lines, term))
            index.unmatched += term;
    }
    std::ranges::transform(index.lines, index.lines.begin(), merge);
    return index;
}
