/*
 * Finds which kanji a row of a table explains, and reads the kana there as words with it.
 * `kanjiOfRow` decides this for one row, `itemsOfKanji` joins neighbouring rows with the same
 * answer, and `wordsOfReadings` puts the kanji in place of the first kana of a reading. All three
 * expect `row` to be an index in `rows`.
 */
#include "kanji_rows.h"
#include "core/japanese.h"
#include <QRegularExpression>

static bool isSingleKanji(const TermSpan &item) {
    return item.term.size() == 1 && isKanji(item.term[0]);
}

QString kanjiOfRow(const ItemRows &rows, qsizetype row) {
    static constexpr qsizetype mostBelow = 3;
    const auto &items = rows[row];
    // Two or more single kanji leave the row without an answer, and the rows above aren't asked.
    if (const auto count = std::ranges::count_if(items, isSingleKanji))
        return count == 1 ? std::ranges::find_if(items, isSingleKanji)->term : QString();
    for (qsizetype above = row - 1; above >= 0 && row - above <= mostBelow; --above) {
        // The nearest row with nothing but a kanji decides. A word with other kanji, such as 学校
        // below 読, means that the row doesn't belong to it.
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

QList<TermSpan> wordsOfReadings(const ItemRows &rows, qsizetype row) {
    static constexpr qsizetype longest = 8;  // others are sentences below a single kanji
    QList<TermSpan> words;
    const QString kanji = kanjiOfRow(rows, row);
    if (kanji.isEmpty()) return words;
    const auto add = [&](TermSpan item, const QString &stem, const QString &end) {
        item.term = kanji + end;
        item.reading = stem + end;
        words += item;
    };
    const auto &items = rows[row];
    for (qsizetype i = 0; i < items.size(); ++i) {
        const TermSpan &item = items[i];
        if (item.term.size() > longest || !std::ranges::all_of(item.term, isHiragana)) continue;
        if (i > 0 && items[i - 1].end + 1 == item.start && !hasKanji(items[i - 1].term))
            add(item, items[i - 1].term, item.term);
        // Each split is only a candidate: ひらく below 開 gives 開らく and 開く, both read ひらく.
        for (qsizetype stem = 1; stem < item.term.size(); ++stem)
            add(item, item.term.first(stem), item.term.sliced(stem));
    }
    return words;
}

bool canBeOnReading(const QString &kana) {
    // One kana and at most two more fit, as in セン and キョウ; hiragana is converted first.
    static const QRegularExpression sound(
        "^(?![パピプペポ])[ア-ヺ](ャ[クン]?|ュ[ウクツン]?|ョ[ウク]?|[ウイキクチツン])?$");
    return hiraToKata(kana).contains(sound);
}
