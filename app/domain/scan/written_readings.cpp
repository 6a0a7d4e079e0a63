#include "written_readings.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// Whether the kana agree: 食べ物 can be たべもの, but べ物 can't be もの.
static bool canBeRead(const QString &text, const QString &kana) {
    static const QRegularExpression kanji("[^ぁ-ゖー]+");
    const QString pattern = kataToHira(text).replace(kanji, ".+");
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern))
        .match(kataToHira(kana))
        .hasMatch();
}

static constexpr auto kana = "[ぁ-ゖァ-ヺー]+", quotes = "[\"'“” ]*";

/// The next column of a table, if it has only kana.
static QString columnAfter(const QString &separator) {
    return QString("%1%2+%1(?<column>%3)%1(?=%2|$)").arg(quotes, separator, kana);
}

/// What separates the columns of a list: 公証人;こうしょうにん;notary. Sentences may look like that
/// too, 先生、おはよう, but not most rows of a text.
static QString separatorIn(const QStringList &lines) {
    static const QRegularExpression row(
        QString("(?<word>[%1]+)%2(?<separator>[^\\s\"'“”\\p{L}\\p{N}\\p{Ps}\\p{Pe}。!?])%2"
                "(?<kana>%3)%2(?:\\k<separator>|$)")
            .arg(readableRange, quotes, kana));
    QHash<QString, int> found;
    int rows = 0;
    for (const QString &line : lines.join('\n').split('\n')) {
        const auto match = row.match(line);
        if (hasKanji(line)) ++rows;
        if (match.hasMatch() && canBeRead(match.captured("word"), match.captured("kana")))
            ++found[match.captured("separator")];
    }
    for (const auto &[separator, count] : found.asKeyValueRange())
        if (count >= 3 && count * 4 >= rows * 3) return separator;
    return "\t";
}

WrittenReadings writtenReadings(const QStringList &lines) {
    static const QString bracket =
        QString("[ \\t]*[（(\\[［【〔《](?<kana>%1)(?:[ ・/／、,]+%1)*[)）\\]］】〕》]").arg(kana);
    const QString column = columnAfter(QRegularExpression::escape(separatorIn(lines)));
    const QRegularExpression pattern(
        QString("(?<word>[%1]+)(?<reading>%2|%3)").arg(readableRange, bracket, column),
        QRegularExpression::MultilineOption);
    WrittenReadings found{.lines = lines};
    for (int line = 0; line < lines.size(); ++line) {
        for (const auto &match : pattern.globalMatch(lines[line])) {
            if (!hasKanji(match.captured("word"))) continue;
            const int length = int(match.capturedLength("reading")),
                      removed = int(lines[line].size() - found.lines[line].size()),
                      end = int(match.capturedStart("reading")) - removed;
            found.lines[line].remove(end, length);
            found.readings +=
                {line, end, length, match.captured("kana") + match.captured("column")};
        }
    }
    return found;
}

QString WrittenReadings::of(const TermSpan &place) const {
    QString known;
    int at = 0;  // in the term
    for (const Reading &reading : readings) {
        const int size = reading.end - place.start - at;
        if (reading.line != place.line || reading.end > place.end || size <= 0) continue;
        const QString text = lines[place.line].mid(place.start + at, size);
        if (!place.term.sliced(at).startsWith(text)) break;  // an inflected ending
        int begin = 0;
        while (begin < size && !canBeRead(text.sliced(begin), reading.kana)) ++begin;
        known += text.first(begin) + (begin < size ? reading.kana : QString());
        at += size;
    }
    known += place.term.sliced(at);
    return at && !hasKanji(known) ? known : QString();
}

QList<TermSpan> WrittenReadings::inText(QList<TermSpan> places) const {
    for (TermSpan &place : places) {
        const auto [line, start, end] = std::tuple(place.line, place.start, place.end);
        for (const Reading &reading : readings) {
            if (reading.line != line) continue;
            if (reading.end <= start) place.start += reading.length;
            if (reading.end < end) place.end += reading.length;
        }
    }
    return places;
}
