#include "romaji_lines.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QRegularExpression>

static bool isInKana(const QString &reading) { return std::ranges::all_of(reading, isJapanese); }

/// A list in romaji may have a few misspelt words, such as "kokro".
static bool isMostlyRomaji(int romaji, int others) { return romaji && others * 4 <= romaji; }

namespace {
struct RomajiColumn {
    QString text;  // with kana in the place of romaji
    int romaji = 0, others = 0;
    qsizetype kana = 0;
};
}  // namespace

constexpr QChar hyphen = u'‐';

/// Tells the hyphens of words from the sign between the columns: okaa-san - mother, but neko-cat.
static QString withHyphens(const QString &line) {
    static const QRegularExpression within("(?<=[a-zā-ū])-(?=[a-zā-ū])"),
        sign("\\t|  | [-–—]|[=:|;,/(→]");
    const QString marked = QString(line).replace(within, hyphen);
    return marked.contains(sign) ? marked : line;
}

/// The rows of a list, each with the mark before it. Some have several in one line: aka (red), ao
/// (blue).
static QStringList rowsOf(const QString &text) {
    static const QRegularExpression line("(?=\n)"), item("(?=[,;])"),
        row("[A-Za-zĀ-ū].*(\t|  | [-–—]|[=:|/(→]).*[A-Za-zĀ-ū]");
    QStringList rows;
    for (const QString &whole : text.split(line)) {
        const QStringList items = whole.split(item);
        const bool areRows =
            std::ranges::all_of(items, [](const QString &one) { return one.contains(row); });
        rows += areRows ? items : QStringList{whole};
    }
    return rows;
}

/// The column before or after the sign in the middle of each row: neko - cat.
static RomajiColumn withColumnInKana(const QString &text, bool after) {
    static const QRegularExpression row(
        "^([^A-Za-zĀ-ū]*)([A-Za-zĀ-ū][A-Za-zĀ-ū'?!.‐ ]*?)"
        "(\\t|  | *[-–—=:|;,/(→])(.*?)([A-Za-zĀ-ū'‐ ]+)([^A-Za-zĀ-ū]*)$");
    static const QRegularExpression marks("[?!.‐]");
    const int place = after ? 5 : 2;
    RomajiColumn column;
    QStringList rows = rowsOf(text);
    for (QString &line : rows) {
        const QString marked = withHyphens(line);
        const auto match = row.match(marked);
        if (!match.hasMatch() || std::ranges::any_of(line, isJapanese)) continue;
        const QString kana = soughtReading(match.captured(place).trimmed().toLower().remove(marks));
        if (!isInKana(kana)) {
            ++column.others;
            continue;
        }
        ++column.romaji;
        column.kana += kana.size();
        line.replace(match.capturedStart(place), match.capturedLength(place), kana);
    }
    column.text = rows.join(QString());
    return column;
}

/// Some English words could be romaji, too, mostly short ones: he - kare, me - watashi.
static QString withRomajiInColumn(const QString &text) {
    RomajiColumn column = withColumnInKana(text, false), other = withColumnInKana(text, true);
    if (std::pair(other.romaji, other.kana) > std::pair(column.romaji, column.kana))
        std::swap(column, other);
    const int fewest = other.romaji ? 3 : 2;
    const bool isList = column.romaji >= fewest && isMostlyRomaji(column.romaji, column.others);
    return isList ? column.text : text;
}

QString withRomajiAsKana(const QString &text) {
    static const QRegularExpression word("[A-Za-zĀ-ū]+"), heading("[A-Za-z][^A-Za-z]*[0-9]");
    QStringList lines = text.split('\n');
    int together = 0, most = 0, romaji = 0, others = 0;
    for (QString &line : lines) {
        const bool isInJapanese = std::ranges::any_of(line, isJapanese);
        if (isInJapanese) together = 0;
        if (isInJapanese || line.contains(heading)) continue;
        QStringList readings;
        for (const auto &found : word.globalMatch(line))
            readings += readingOfRomaji(found.captured().toLower());
        if (readings.isEmpty()) continue;
        if (!std::ranges::all_of(readings, isInKana)) {
            ++others;
            continue;
        }
        most = std::max(most, ++together);
        if (readings.size() > 1 || line == line.toUpper()) continue;
        ++romaji;
        line.replace(word, readings[0]);
    }
    if (!isMostlyRomaji(romaji, others)) return withRomajiInColumn(text);
    const bool isMixed = std::ranges::any_of(text, isJapanese);
    return isMixed && most < 2 ? text : lines.join('\n');
}
