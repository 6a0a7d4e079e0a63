/*
 * Cuts a text into rows and these into runs of readable letters with their places, and tells
 * whether a term stands only in places of some kind.
 */
#include "list_items.h"
#include "core/japanese.h"
#include <QRegularExpression>

ItemRows listItems(const QStringList &lines) {
    static const QString letter = QString("[") + readableRange + "]";
    // The possessive ++ keeps a run whole: in 時間3 it can't give back 間 to get away from the digit,
    // so nothing is found.
    static const QRegularExpression pattern("(?<![0-9０-９])(?<!" + letter + ")(?<term>" + letter +
        "++)(?![0-9０-９]|(?<=[一二三四五六七八九])〇)。?"),
        cry("(?<!" + letter + ")[一-鿿]?[ぁ-ゖー]{1,3}[！？!?]+[」』]?$");  // おい！ is no nephew
    ItemRows rows;
    for (int line = 0; line < lines.size(); ++line) {
        int begin = 0;
        for (const QString &row : lines[line].split('\n')) {
            // Added even if it stays empty, since `listHeadings` uses the same index for rows and
            // their texts.
            rows += QList<TermSpan>();
            const bool isList = !row.contains(cry);
            for (const auto &match : pattern.globalMatch(isList ? row : QString()))
                rows.last() += {.end = begin + int(match.capturedEnd()),
                    .line = line,
                    .start = begin + int(match.capturedStart()),
                    .term = match.captured("term")};
            begin += int(row.size()) + 1;
        }
    }
    return rows;
}

bool standsOnly(const QString &term, const QList<TermSpan> &places,
    const std::function<bool(const TermSpan &)> &isSuch) {
    auto own = places | std::views::filter([&](const auto &place) { return place.term == term; });
    // `all_of` is true for no places at all, hence the first check.
    return !own.empty() && std::ranges::all_of(own, isSuch);
}
