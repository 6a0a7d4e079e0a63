#include "written_readings.h"
#include "core/japanese.h"
#include <QRegularExpression>

WrittenReadings writtenReadings(const QStringList &lines) {
    static const QString kana = "[ぁ-ゖァ-ヺー]+", more = "(?:[ ・/／、,]+" + kana + ")*";
    static const QString bracket =
        "[ \\t]*[（(\\[［【〔《](?<kana>" + kana + ")" + more + "[)）\\]］】〕》]";
    static const QString column = "\\t+(?<column>" + kana + ")(?=\\t|$)";
    static const QRegularExpression pattern(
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

/// Whether the kana agree: 食べ物 can be たべもの, but べ物 can't be もの.
static bool canBeRead(const QString &text, const QString &kana) {
    static const QRegularExpression kanji("[^ぁ-ゖー]+");
    const QString pattern = kataToHira(text).replace(kanji, ".+");
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern))
        .match(kataToHira(kana))
        .hasMatch();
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
