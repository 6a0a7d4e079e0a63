#include "copied_columns.h"
#include "core/japanese.h"
#include "furigana.h"
#include <QRegularExpression>

/// Whether all match, except for the first, which may be the name of the column.
static bool allMatch(const QStringList &column, const QRegularExpression &pattern) {
    return std::ranges::all_of(
        column.sliced(1), [&](const QString &cell) { return pattern.match(cell).hasMatch(); });
}

static bool areReadings(const QStringList &readings, const QStringList &words) {
    for (qsizetype row = 1; row < words.size(); ++row)
        if (hasKanji(readings[row]) || !canBeRead(words[row], readings[row])) return false;
    return true;
}

/// Whether the kana of a word show that these are readings, as in 食べる and たべる. Without any,
/// りんご could be that of 学校.
static bool areSurelyReadings(const QStringList &readings, const QStringList &words) {
    static const QRegularExpression kana("[ぁ-ゖ]");
    for (qsizetype row = 0; row < words.size(); ++row)
        if (words[row].contains(kana) && canBeRead(words[row], readings[row]))
            return areReadings(readings, words);
    return false;
}

/// Whether these are words with their meanings, readings or both.
static bool areColumns(const QList<QStringList> &columns) {
    static const QRegularExpression word(QString("^[%1~〜～・() ]+$").arg(readableRange)),
        meaning(QString("^[^%1]*\\p{L}[^%1]*$").arg(readableRange));
    QList<QStringList> japanese;
    for (const QStringList &column : columns)
        if (allMatch(column, word)) japanese += column;
        else if (!allMatch(column, meaning)) return false;
    if (japanese.size() == 1) return columns.size() == 2;
    if (japanese.size() != 2) return false;
    const auto fit = columns.size() == 2 ? areSurelyReadings : areReadings;
    return fit(japanese[0], japanese[1]) || fit(japanese[1], japanese[0]);
}

QString joinCopiedColumns(const QString &text) {
    static constexpr qsizetype fewest = 3;
    const QStringList cells = text.split('\n', Qt::SkipEmptyParts);
    for (const int count : {3, 2}) {
        const qsizetype size = cells.size() / count;
        if (size < fewest || cells.size() % count) continue;
        QList<QStringList> columns;
        for (int column = 0; column < count; ++column) columns += cells.sliced(column * size, size);
        if (!areColumns(columns)) continue;
        QStringList rows = columns.takeFirst();
        for (const QStringList &column : columns)
            for (qsizetype row = 0; row < size; ++row) rows[row] += '\t' + column[row];
        return rows.join('\n');
    }
    return text;
}
