#include "list_headings.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// Whether a row has the number of a lesson.
static bool isTitle(const QString &row) {
    static const QRegularExpression title(  // photos have no blank in 第3課買い物
        "^[^\\p{L}\\p{N}]*(?:第 ?[0-9一二三四五六七八九十]+ ?[課章回週]|"
        "(?:[0-9]+ ?課|제 ?[0-9]+ ?[과장]|[0-9]+ ?(?:과|주차|일차|단원)|"
        "(?:lesson|unit|chapter|week|day|part|l) ?[0-9]+)(?![\\p{L}\\p{N}]))",
        QRegularExpression::CaseInsensitiveOption);
    return row.contains(title);
}

/// Whether a row has a meaning or reading beside its words.
static bool isExplained(const QList<TermSpan> &row, const QString &text) {
    static const QRegularExpression meaning("[가-힣]|[A-Za-z]{2}");
    const auto isInKanji = [](const TermSpan &item) { return hasKanji(item.term); };
    return text.contains(meaning) ||
        (std::ranges::any_of(row, isInKanji) && !std::ranges::all_of(row, isInKanji));
}

/// Whether the first row lacks what nearly all others have.
static bool isOnlyFirstUnexplained(const ItemRows &rows, const QStringList &texts) {
    static constexpr int fewest = 4;
    int explained = 0;
    for (qsizetype row = 1; row < rows.size(); ++row)
        explained += isExplained(rows[row], texts[row]);
    return explained >= fewest && explained * 5 >= (rows.size() - 1) * 4 &&
        !isExplained(rows[0], texts[0]);
}

QList<TermSpan> listHeadings(const ItemRows &rows, const QStringList &lines) {
    static constexpr qsizetype most = 3;  // words of a title. Others are a list in a single row
    QList<TermSpan> places;
    QStringList texts;
    for (int line = 0; line < lines.size(); ++line) {
        int start = 0;
        for (const QString &text : lines[line].split('\n')) {
            places += {.end = start + int(text.size()), .line = line, .start = start};
            texts += text;
            start += int(text.size()) + 1;
        }
    }
    QList<TermSpan> headings;
    if (isOnlyFirstUnexplained(rows, texts)) headings += places[0];
    for (qsizetype row = 0; row + 1 < rows.size(); ++row) {
        // where each row has a number, it is a word of that day
        if (isTitle(texts[row]) && !isTitle(texts[row + 1]) && rows[row].size() <= most)
            headings += places[row];
    }
    return headings;
}
