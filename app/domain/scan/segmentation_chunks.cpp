#include "segmentation_chunks.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// Whether most letters stand apart, and some of them are no list: 月 火 水 is one, 四 月 に isn't.
static bool isSetApart(const QString &text) {
    static const QRegularExpression blanks("\\s+"),
        phrase("(?<!\\S)(?=(\\S )*[ぁ-ゖァ-ヺ])(\\S ){3,}\\S(?!\\S)");
    const QStringList parts = text.split(blanks, Qt::SkipEmptyParts);
    const auto apart = std::ranges::count(parts, 1, &QString::size);
    return apart * 2 > parts.join("").size() && text.contains(phrase);
}

/// Removes the blanks that PDF documents and text recognition have between letters: 四 月 に. A
/// heading may be set so as well.
static QString joinLetters(QString text) {
    static const QRegularExpression blank(
        "(?<=[^!-~\\s]) (?=\\S)|(?<=\\S) (?=[^!-~\\s])|"
        "(?<=(?<!\\S)\\S) (?=\\S(?!\\S))");
    if (isSetApart(text)) return text.remove(blank);
    QStringList rows = text.split('\n');
    for (QString &row : rows)
        if (isSetApart(row)) row.remove(blank);
    return rows.join('\n');
}

/// Removes the blanks that PDF documents have between the kanji of each word: 病 気 병. In a list
/// of single kanji, few rows have several before a meaning.
static QString joinKanji(const QString &text) {
    static const QRegularExpression spaced(
        "^[^\\p{L}]*((?:[一-鿿々] )+[一-鿿々])[ \\t]+[^一-鿿々\\s]");
    QStringList rows = text.split('\n');
    const auto isSpaced = [](const QString &row) { return row.contains(spaced); };
    if (std::ranges::count_if(rows, isSpaced) * 2 <= rows.size()) return text;
    for (QString &row : rows)
        if (const auto match = spaced.match(row); match.hasMatch())
            row.replace(
                match.capturedStart(1), match.capturedLength(1), match.captured(1).remove(' '));
    return rows.join('\n');
}

QString withNumbersApart(QString text) {
    static const QRegularExpression row(
        "^([ぁ-ゖァ-ヺー]{2,})(?=[0-9][0-9,]*$)", QRegularExpression::MultilineOption);
    return text.replace(row, "\\1 ");
}

QString normalizedForSegmentation(QString text) {
    static const QRegularExpression number("([①-⑳])(?=\\S)");
    return withNumbersApart(joinKanji(joinLetters(nfkc(text.replace(number, "\\1 ")))));
}

constexpr qsizetype longest = 200;

/// After a clause or blank if possible, so that no word is split. Never within a surrogate pair.
static qsizetype endOfChunk(QStringView line) {
    for (qsizetype end = longest; end > 0; --end)
        if (QStringView(u"、。！？!? ").contains(line[end - 1])) return end;
    return line[longest].isLowSurrogate() ? longest - 1 : longest;
}

QStringList chunkForSegmentation(const QString &text) {
    static const QRegularExpression lineEnd("\r\n|\r|\n");
    QStringList chunks;
    QString chunk;
    const auto finish = [&] {
        if (!chunk.isEmpty()) chunks += std::exchange(chunk, {});
    };
    for (QStringView line : QStringView(text).split(lineEnd, Qt::SkipEmptyParts)) {
        while (line.size() > longest) {
            finish();
            const qsizetype end = endOfChunk(line);
            chunks += line.first(end).toString();
            line = line.sliced(end);
        }
        if (chunk.size() + 1 + line.size() > longest) finish();
        if (!chunk.isEmpty()) chunk += '\n';
        chunk += line;
    }
    finish();
    return chunks;
}
