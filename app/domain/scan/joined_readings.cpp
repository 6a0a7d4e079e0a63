/*
 * Separates words from readings that stand right before or behind them. `possibleWordsIn` lists
 * the splits that the kana allow, `wordsJoinedWithReadings` gives what to look up for them, and
 * `withoutJoinedReadings` applies those that the entries confirm. The lookup has to come between
 * these two, for the same lines.
 */
#include "joined_readings.h"
#include "core/japanese.h"
#include <QRegularExpression>

namespace {

struct ReadWord {
    QString item, word;
    Furigana::Reading reading;
};

/// All ways to split the only item of a row that has its meaning behind it.
QList<ReadWord> possibleWordsIn(const QStringList &lines) {
    static const QRegularExpression row(
        QString("^[^\\p{L}\\n]*(?<item>[%1]{2,}+)(?=[^%1\\n]*$)(?=.*\\p{L})").arg(readableRange),
        QRegularExpression::MultilineOption);
    QList<ReadWord> words;
    for (int line = 0; line < lines.size(); ++line) {
        for (const auto &match : row.globalMatch(lines[line])) {
            const QString item = match.captured("item");
            const int start = int(match.capturedStart("item"));
            for (int split = 1; split < item.size(); ++split) {
                QString word = item.first(split), kana = item.sliced(split);
                const bool isKanaFirst = !hasKanji(word);
                if (isKanaFirst) word.swap(kana);
                // Several splits can pass: 開くあく gives 開 with くあく and 開く with あく, and only the
                // dictionary tells them apart.
                if (!hasKanji(word) || hasKanji(kana) || !canBeRead(word, kana)) continue;
                // Counts as if the kana were gone already: in いま今 they start at 0, and 今 then ends
                // at 1.
                const int end = start + int(word.size());
                words +=
                    {item, word, {line, end, isKanaFirst ? start : end, int(kana.size()), kana}};
            }
        }
    }
    return words;
}

}  // namespace

QStringList wordsJoinedWithReadings(const QStringList &lines) {
    QStringList words;
    for (const ReadWord &each : possibleWordsIn(lines)) words << each.item << each.word;
    return words;
}

Furigana withoutJoinedReadings(Furigana furigana, const EntriesByItem &entries) {
    // from the end, so that the places before it stay
    for (const auto &[item, word, joined] : possibleWordsIn(furigana.lines) | std::views::reverse) {
        // いつ何時 is an expression
        if (!entries.value(item).isEmpty() || !isRead(word, joined.kana, entries)) continue;
        furigana.lines[joined.line].remove(joined.start, joined.length);
        // Readings further on in the line move left, also those added here for later rows.
        for (Furigana::Reading &other : furigana.readings) {
            if (other.line != joined.line || other.start <= joined.start) continue;
            other.start -= joined.length;
            other.end -= joined.length;
        }
        furigana.readings += joined;
    }
    return furigana;
}
