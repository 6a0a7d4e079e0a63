/*
 * Takes the readings out of a text and keeps what is needed to use them later. writtenReadings
 * guesses the separator of the columns from all lines, then removes each reading and records it
 * with positions in the shortened lines. From these records, of() puts together the reading of a
 * term, and inText() adds the removed lengths again. of() needs the records in the order of the
 * text, as they are made here.
 */
#include "written_readings.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// Whether the kana agree: 食べ物 can be たべもの, but べ物 can't be もの.
static bool canBeRead(const QString &text, const QString &kana) {
    static const QRegularExpression kanji("[^ぁ-ゖー]+");
    // Anything but hiragana and ー stands for one or more letters, the rest must agree literally:
    // 食べ物 becomes .+べ.+ and べ物 becomes べ.+. Katakana is converted first, or it would match
    // anything too.
    const QString pattern = kataToHira(text).replace(kanji, ".+");
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern))
        .match(kataToHira(kana))
        .hasMatch();
}

static constexpr auto kana = "[ぁ-ゖァ-ヺー]+", quotes = "[\"'“” ]*";
static const QString readable = QString("[%1]").arg(readableRange);

/// What separates the columns of a list: 公証人;こうしょうにん;notary, or the reading first.
/// Sentences may look like that too, 先生、おはよう, but not most rows of a text.
static QString separatorIn(const QStringList &lines) {
    const auto rowOf = [](const QString &first, const QString &second) {
        // The same separator must follow the second column, unless the line ends there, so that a
        // single comma within a sentence is not enough.
        return QRegularExpression(
            QString("(?<!%1)%2%4(?<separator>[^\\s\"'“”\\p{L}\\p{N}\\p{Ps}\\p{Pe}。!?])%4%3%4"
                    "(?:\\k<separator>|$)")
                .arg(readable, first, second, quotes));
    };
    static const QString word = QString("(?<word>%1+)").arg(readable),
                         reading = QString("(?<kana>%1)").arg(kana);
    // blanks are also in sentences, so that there must be a translation: たべる 食べる 먹다
    static const QRegularExpression spaced(
        QString("(?<!%1)%2(?<separator> ) *%3 +(?!%1)\\p{L}").arg(readable, reading, word));
    static const std::array rows{rowOf(word, reading), rowOf(reading, word), spaced};
    QHash<QString, int> found;
    int count = 0;
    // Joined and split again because an element may itself contain line breaks.
    for (const QString &line : lines.join('\n').split('\n')) {
        if (hasKanji(line)) ++count;
        for (const QRegularExpression &row : rows) {
            const auto match = row.match(line);
            if (!match.hasMatch() || !canBeRead(match.captured("word"), match.captured("kana")))
                continue;
            ++found[match.captured("separator")];
            break;
        }
    }
    // At least three rows, and three quarters as many as there are lines with kanji: 3 of 4 are
    // enough (12 >= 12), 3 of 5 are not (12 < 15).
    for (const auto &[separator, rows] : found.asKeyValueRange())
        if (rows >= 3 && rows * 4 >= count * 3) return separator;
    return "\t";
}

/// A word with its reading: in brackets, or in the column before or after it.
static QRegularExpression wordWithReading(const QString &separator) {
    // Only the first of several readings is captured, but all are removed with the bracket:
    // 日（ひ・にち） gives ひ.
    static const QString bracket =
        QString("[ \\t]*[（(\\[［【〔《](?<kana>%1)(?:[ ・/／、,]+%1)*[)）\\]］】〕》]").arg(kana);
    const QString end = QString("%1(?=%2|$)").arg(quotes, separator),
                  next = QString("%1%2+%1").arg(quotes, separator),
                  before =
                      QString("(?<!%1)(?<before>%2)%3(?=%1+%4)").arg(readable, kana, next, end),
                  after = QString("%1(?<after>%2)%3").arg(next, kana, end);
    // A reading column before the word rules out one after it. The possessive ?+ keeps the match
    // from giving that column up to try a bracket instead.
    return QRegularExpression(QString("(?<first>%1)?+(?<word>%2+)(?(<first>)|(?<second>%3|%4))")
                                  .arg(before, readable, bracket, after),
        QRegularExpression::MultilineOption);
}

WrittenReadings writtenReadings(const QStringList &lines) {
    const auto pattern = wordWithReading(QRegularExpression::escape(separatorIn(lines)));
    WrittenReadings found{.lines = lines};
    for (int line = 0; line < lines.size(); ++line) {
        for (const auto &match : pattern.globalMatch(lines[line])) {
            const QString word = match.captured("word"), before = match.captured("before");
            if (!hasKanji(word) || (!before.isEmpty() && !canBeRead(word, before))) continue;
            const QString place = before.isEmpty() ? "second" : "first";
            // Matches count in the original line, but records in the shortened one, so what was
            // removed so far is subtracted. In 食（た）べ物（もの） the second bracket moves from 6 to 3.
            const int length = int(match.capturedLength(place)),
                      removed = int(lines[line].size() - found.lines[line].size()),
                      start = int(match.capturedStart(place)) - removed;
            found.lines[line].remove(start, length);
            // Without the column before it, the word begins where that column began. Otherwise it
            // ends where the bracket or column was.
            const int end = before.isEmpty() ? start : start + int(word.size());
            found.readings += {line, end, start, length,
                before + match.captured("kana") + match.captured("after")};
        }
    }
    return found;
}

QString WrittenReadings::of(const TermSpan &place) const {
    QString known;
    int at = 0;  // in the term
    for (const Reading &reading : readings) {
        // The letters between what is already read and the end of this reading's word. For 食べ物
        // with た and もの these are 食, then べ物, where べ is kept and 物 becomes もの: たべもの.
        const int size = reading.end - place.start - at;
        if (reading.line != place.line || reading.end > place.end || size <= 0) continue;
        const QString text = lines[place.line].mid(place.start + at, size);
        if (!place.term.sliced(at).startsWith(text)) break;  // an inflected ending
        int begin = 0;
        while (begin < size && !canBeRead(text.sliced(begin), reading.kana)) ++begin;
        known += text.first(begin) + (begin < size ? reading.kana : QString());
        at += size;
    }
    // The rest comes from the term, not from the text: 食（た）べた with the term 食べる gives たべる.
    known += place.term.sliced(at);
    // Kanji that are left mean that the text tells only a part, which counts as nothing.
    return at && !hasKanji(known) ? known : QString();
}

QList<TermSpan> WrittenReadings::inText(QList<TermSpan> places) const {
    for (TermSpan &place : places) {
        // The original positions are kept for the comparisons, since the loop moves those of the
        // place. A bracket right after the word begins at its end and stays outside, while one
        // within it widens the place.
        const auto [line, start, end] = std::tuple(place.line, place.start, place.end);
        for (const Reading &reading : readings) {
            if (reading.line != line) continue;
            if (reading.start <= start) place.start += reading.length;
            if (reading.start < end) place.end += reading.length;
        }
    }
    return places;
}
