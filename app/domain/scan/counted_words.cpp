#include "counted_words.h"
#include "annotations.h"
#include "core/japanese.h"
#include "entry_texts.h"
#include "meaning_beside.h"
#include <QRegularExpression>

QString numberInKanji(const QString &digits) {
    static const QString numerals = "一二三四五六七八九", units = " 十百千万";
    QString number;
    for (qsizetype i = 0; i < digits.size(); ++i) {
        const int digit = digits[i].digitValue();
        const qsizetype unit = digits.size() - 1 - i;
        if (unit >= units.size()) return {};
        if (digit > 1 || (digit && unit % 4 == 0)) number += numerals[digit - 1];
        if (digit && unit) number += units[unit];
    }
    return number;
}

SegmentResponse withNumbersInKanji(SegmentResponse found) {
    static const QRegularExpression digits("[０-９]+");
    const auto write = [](QString &term) {
        const QString number = digits.match(term).captured(), inKanji = numberInKanji(nfkc(number));
        if (!inKanji.isEmpty()) term.replace(number, inKanji);
    };
    for (SegmentedTerm &term : found.terms) write(term.base);
    for (TermSpan &place : found.spans) write(place.term);
    return found;
}

QList<TermSpan> countedIn(const QStringList &text, const Furigana &furigana) {
    static const QRegularExpression number(
        "(?|(?<![\\p{L}\\p{N}.,:/])([0-9]{1,5})([かカケヵヶ]?[一-鿿]{1,2})"
        "([ぁ-ゖ]*+)(?![ァ-ヺ一-鿿])(?:(?<=[ぁ-ゖ])|(?![\\p{L}\\p{N}]))"
        "|(?<![0-9.,:/])([1-9])(つ)())"),
        behind("^[^\\p{L}\\p{N}\\n]*([ぁ-ゖ]+)(?![ぁ-鿿])"),
        before("(?<![ぁ-鿿])([ぁ-ゖ]+)[^\\p{L}\\p{N}\\n]*$");
    QList<TermSpan> counted;
    for (int line = 0; line < furigana.lines.size(); ++line) {
        for (const auto &match : number.globalMatch(furigana.lines[line])) {
            TermSpan item{.end = int(match.capturedEnd()),
                .line = line,
                .start = int(match.capturedStart()),
                .term = numberInKanji(match.captured(1)) + match.captured(2)};
            item.reading = match.captured(3);
            if (item.reading->isEmpty()) {
                const TermSpan place = furigana.inText({item}).first();
                const auto reading = behind.match(text[line].sliced(place.end));
                item.reading =
                    (reading.hasMatch() ? reading : before.match(text[line].first(place.start)))
                        .captured(1);
            }
            counted += item;
        }
    }
    return counted;
}

/// Hides a reading in the same row, which would be found as another spelling of the word.
static void hideReading(
    ListedWords &listed, const TermSpan &word, const ItemRows &rows, const QString &line) {
    for (const TermSpan &item : rows | std::views::join) {
        const auto [first, last] = std::minmax(word.start, item.start);
        if (item.line != word.line || item.term != *word.reading ||
            QStringView(line).sliced(first, last - first).contains(u'\n'))
            continue;
        listed.items.removeIf([&](const ListedItem &known) { return isSamePlace(known, item); });
        listed.items += {item, true};
        listed.items.last().term.clear();
    }
}

void addCounted(ListedWords &listed, const QList<TermSpan> &counted, const ItemRows &rows,
    const EntriesByItem &entries, const QStringList &lines) {
    for (TermSpan word : counted) {
        const auto found = entries.value(word.term);
        const bool isTaughtSo = std::ranges::any_of(found, [&](const DictionaryResult &entry) {
            return std::ranges::count(entry.japanese, *word.reading, &JapaneseForm::reading) > 0;
        });
        const QString &line = lines[word.line];
        const bool isJoined = word.term.back() != line[word.end - 1];  // as in 3人で
        if (isTaughtSo) {
            hideReading(listed, word, rows, line);
        } else if (isJoined) {
            continue;
        } else {
            const auto meant = std::ranges::any_of(meaningsBeside(word, line), isSentence)
                ? std::nullopt
                : meantBeside(word, line, found, entries);
            // つ alone is no word
            if (!meant && (!word.term.endsWith(u'つ') || found.isEmpty())) continue;
            word.reading = meant.value_or(found[0]).japanese[0].reading;
        }
        listed.items += {word, true, true};
    }
}

void addTableOfCounters(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines) {
    static constexpr qsizetype fewest = 3;
    static const QRegularExpression number("^[^\\p{L}\\p{N}]*([0-9]+)[^\\p{L}\\p{N}]+$");
    QList<ListedItem> counted;
    qsizetype others = 0;
    for (const auto &row : rows) {
        if (row.size() < 2) continue;  // rather numbered words: 2 にほん
        const QString before = lines[row[0].line].first(row[0].start).section('\n', -1),
                      digits = numberInKanji(number.match(before).captured(1));
        if (digits.isEmpty()) continue;
        for (const TermSpan &word : row) {
            ListedItem item{word, true, true};
            const auto sounding = soundingLike({.base = item.term}, entries);
            const auto meant = std::ranges::find_if(sounding, [&](const DictionaryResult &entry) {
                return ownTerm(entry).size() > digits.size() && ownTerm(entry).startsWith(digits);
            });
            if (meant == sounding.end() && !canBeCounted(item.term)) {
                ++others;
                continue;
            }
            item.reading = item.term;
            item.term = meant == sounding.end() ? QString() : ownTerm(*meant);
            counted += item;
        }
    }
    if (counted.size() < fewest || counted.size() < others) return;
    for (const ListedItem &item : counted)
        listed.items.removeIf([&](const ListedItem &known) { return isSamePlace(known, item); });
    listed.items += counted;
}
