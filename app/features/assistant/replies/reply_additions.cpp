/*
 * Turns readings, brackets and web sources into numbered placeholders within a reply's Markdown.
 * `withAdditions` collects one edit for each, sorted by start, and copies the text once from front
 * to back, so every edit refers to offsets in the text before any insertion. Citations need a
 * search first: `citationsIn` asks `boundaryOf` where the block around a passage ends, and merges
 * the sources that end up at the same place.
 */
#include "reply_additions.h"
#include <QRegularExpression>
#include <map>

namespace {

/// Replaces the range from `start` up to `end`.
struct Edit {
    qsizetype start, end;
    QString text;
};

/// Position of a citation: after its passage, or in its own paragraph.
struct Boundary {
    qsizetype place;
    // Set where marks on the same line would become part of code or of a table row.
    bool alone;
    bool operator==(const Boundary &) const = default;
};

/// The end of the paragraph, list item or code block that contains the passage. Nothing if the code
/// block is never closed.
std::optional<Boundary> boundaryOf(const QString &text, std::optional<int> end) {
    static const QRegularExpression codeFence(
        "^ {0,3}(`{3,}|~{3,}).*$", QRegularExpression::MultilineOption),
        nextPart("\n(?=\n| *([-*+•]|[0-9]+[.)]) )");
    // Without an end, the whole text counts as the passage. In "- one\n- two" an end of 3 finds
    // the line break at 5, which a list marker follows, so the place is 5.
    const qsizetype part =
        text.indexOf(nextPart, std::clamp<qsizetype>(end.value_or(text.size()), 0, text.size()));
    qsizetype place = part < 0 ? text.size() : part;
    while (place && text[place - 1].isSpace()) --place;
    if (!place) return {};
    QString open;
    for (const auto &fence : codeFence.globalMatch(text)) {
        if (open.isEmpty()) {
            if (fence.capturedStart() >= place) break;
            open = fence.captured(1);
        } else if (fence.captured(1).startsWith(open)) {
            // The place lies within this code block, so the citation moves behind the closing
            // fence.
            if (fence.capturedEnd() >= place) return Boundary{fence.capturedEnd(), true};
            open.clear();
        }
    }
    if (!open.isEmpty()) return {};
    const QString lastLine = text.left(place).section('\n', -1);
    return Boundary{place, lastLine.startsWith("    ") || lastLine.contains('|')};
}

QList<Edit> citationsIn(const QString &text, const QList<WebSource> &sources) {
    QList<std::pair<Boundary, QStringList>> groups;
    for (qsizetype i = 0; i < sources.size(); ++i) {
        // A source without an end passes as 0 here and is cited at the end of the text.
        if (sources[i].end.value_or(0) < 0) continue;  // cited elsewhere
        const auto boundary = boundaryOf(text, sources[i].end);
        if (!boundary) continue;
        auto group = std::ranges::find(groups, *boundary, &std::pair<Boundary, QStringList>::first);
        if (group == groups.end()) group = groups.insert(group, {*boundary, {}});
        group->second += ReplyLetter::citation + QString::number(i) + ReplyLetter::endOfCitation;
    }
    QList<Edit> edits;
    for (const auto &[boundary, marks] : groups)
        edits +=
            {boundary.place, boundary.place, (boundary.alone ? "\n\n" : " ") + marks.join(' ')};
    return edits;
}

}  // namespace

QString withAdditions(
    const QString &text, const ReadingsAbove &above, const QList<WebSource> &sources) {
    QString given = text;
    // Swaps one character for one, so the offsets of readings, brackets and sources stay valid.
    if (!sources.isEmpty())
        for (const QChar mark : {ReplyLetter::citation, ReplyLetter::endOfCitation})
            given.replace(mark, QChar::ReplacementCharacter);
    std::multimap<qsizetype, Edit> edits;  // by position
    const auto add = [&](const Edit &edit) { edits.insert({edit.start, edit}); };
    for (qsizetype i = 0; i < above.readings.size(); ++i)
        add({above.readings[i].start, above.readings[i].end,
            ReplyLetter::reading + QString::number(i) + ReplyLetter::endOfReading});
    for (qsizetype i = 0; i < above.brackets.size(); ++i)
        add({above.brackets[i].first, above.brackets[i].second,
            ReplyLetter::bracket + QString::number(i) + ReplyLetter::endOfBracket});
    std::ranges::for_each(citationsIn(given, sources), add);

    QString written;
    qsizetype done = 0;
    for (const auto &[start, edit] : edits) {
        // Drops an edit that begins inside a range already replaced. After an edit from 5 to 8,
        // one at 7 is skipped, but a citation at 8 is kept.
        if (start < done) continue;
        written += given.mid(done, start - done) + edit.text;
        done = edit.end;
    }
    return written + given.mid(done);
}
