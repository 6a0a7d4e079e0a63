#include "kanji_rows.h"
#include "core/japanese.h"
#include <QRegularExpression>

static bool isSingleKanji(const TermSpan &item) {
    return item.term.size() == 1 && isKanji(item.term[0]);
}

QString kanjiOfRow(const ItemRows &rows, qsizetype row) {
    static constexpr qsizetype mostBelow = 3;
    const auto &items = rows[row];
    if (const auto count = std::ranges::count_if(items, isSingleKanji))
        return count == 1 ? std::ranges::find_if(items, isSingleKanji)->term : QString();
    for (qsizetype above = row - 1; above >= 0 && row - above <= mostBelow; --above) {
        if (rows[above].size() != 1 || !isSingleKanji(rows[above][0])) continue;
        const QString kanji = rows[above][0].term;
        const auto isOther = [&](const TermSpan &item) {
            return hasKanji(item.term) && !item.term.contains(kanji);
        };
        return std::ranges::any_of(items, isOther) ? QString() : kanji;
    }
    return {};
}

QList<TermSpan> itemsOfKanji(const ItemRows &rows, qsizetype row) {
    static constexpr qsizetype mostAround = 10;  // long lists have 名 in every row
    const QString kanji = kanjiOfRow(rows, row);
    if (kanji.isEmpty()) return rows[row];
    const auto isSame = [&](qsizetype other) {
        return other >= 0 && other < rows.size() && std::abs(other - row) <= mostAround &&
            kanjiOfRow(rows, other) == kanji;
    };
    qsizetype first = row;
    while (isSame(first - 1)) --first;
    QList<TermSpan> items;
    for (; isSame(first); ++first) items += rows[first];
    return items;
}

QList<TermSpan> wordsOfMarkedReadings(const ItemRows &rows, qsizetype row) {
    QList<TermSpan> words;
    const QString kanji = kanjiOfRow(rows, row);
    if (kanji.isEmpty()) return words;
    const auto &items = rows[row];
    for (qsizetype i = 1; i < items.size(); ++i) {
        const TermSpan &stem = items[i - 1], &end = items[i];
        if (stem.end + 1 != end.start || hasKanji(stem.term) || !isHiragana(end.term[0])) continue;
        words += end;
        words.last().term = kanji + end.term;
        words.last().reading = stem.term + end.term;
    }
    return words;
}

bool canBeOnReading(const QString &kana) {
    static const QRegularExpression sound(
        "^(?![パピプペポ])[ア-ヺ](ャ[クン]?|ュ[ウクツン]?|ョ[ウク]?|[ウイキクチツン])?$");
    return hiraToKata(kana).contains(sound);
}
