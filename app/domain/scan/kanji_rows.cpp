#include "kanji_rows.h"
#include "core/japanese.h"
#include <QRegularExpression>

static bool isSingleKanji(const TermSpan &item) {
    return item.term.size() == 1 && isKanji(item.term[0]);
}

QString kanjiOfRow(const ItemRows &rows, qsizetype row) {
    static constexpr qsizetype mostBelow = 3;
    const auto isInKana = [](const TermSpan &item) { return !hasKanji(item.term); };
    qsizetype head = row;
    while (head > 0 && row - head < mostBelow && std::ranges::all_of(rows[head], isInKana)) --head;
    if (std::ranges::count_if(rows[head], isSingleKanji) != 1) return {};
    return head == row || rows[head].size() == 1
        ? std::ranges::find_if(rows[head], isSingleKanji)->term
        : QString();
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
        "^(?![パピプペポ])[ア-ヺ](ャク?|ュ[ウクツン]?|ョ[ウク]?|[ウイキクチツン])?$");
    return hiraToKata(kana).contains(sound);
}
