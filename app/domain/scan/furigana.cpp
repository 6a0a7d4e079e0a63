/*
 * Takes the readings in brackets out of a text, so that its words stand in one piece, and keeps
 * where each was. `furiganaIn` builds the shortened lines and the list of readings. From that
 * list, `of` puts the reading of a term together, and `inText` adds the removed lengths back to
 * places. Both need places in the shortened lines, not in the source text.
 */
#include "furigana.h"
#include "core/japanese.h"
#include <QRegularExpression>

bool canBeRead(const QString &text, const QString &kana) {
    static const QRegularExpression kanji("[^ぁ-ゖー]+");
    // Only hiragana and ー stay beside the inserted .+, so nothing needs escaping. Each .+ takes at
    // least one kana: 食べ物 becomes .+べ.+.
    const QString pattern = kataToHira(text).replace(kanji, ".+");
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern))
        .match(kataToHira(kana))
        .hasMatch();
}

bool isReadOtherwise(const QString &told, const QString &reading) {
    QString rest = kataToHira(reading);
    qsizetype same = 0;
    // Counts shared kana in any order, each one once. としゃかん and としょかん share 4 of 5, and 8 < 5 is
    // false; うえの and こうずけ share only う, and 2 < 4 is true.
    for (const QChar letter : kataToHira(told)) {
        const qsizetype place = rest.indexOf(letter);
        if (place < 0) continue;
        rest.remove(place, 1);
        ++same;
    }
    return same * 2 < std::max(told.size(), reading.size());
}

Furigana furiganaIn(const QStringList &lines) {
    static const QRegularExpression furigana(QString(
        "(?<word>[%1]+)(?<bracket>[ \\t]*[（(\\[［【〔《](?<kana>%2)(?:[ ・/／、,]+%2)*"
        "[)）\\]］】〕》])"
        "|(?<=[ぁ-ゖ])(?<blank> )(?=[%1]+\\[%2\\])")  // as flashcards have it: 食[た]べ 物[もの]
            .arg(readableRange, "[ぁ-ゖァ-ヺー]+"));
    // as in やす(む), あたら(しい) and う(まれる), but not みず(すい)
    static const QRegularExpression okurigana(
        "^\\(([うくぐすつぬぶむるい]|[ぁ-ゖ]{1,3}[るす]|[かきさしたなぶる]い)\\)$");
    static const QStringList numbers{"ろく", "きゅう"};  // 9 きゅう(く) has both of its readings
    // those of a kanji in a table: 買（バイ、かう） and 買［バイ］ かう
    static const QRegularExpression bothReadings(
        "^\\W+(?:[ァ-ヺー]+(?:[ ・/／、,]+|[)）\\]］】〕》][ 　\\t]+)[ぁ-ゖ]|[ぁ-ゖ]+[ "
        "・/／、,]+[ァ-ヺ])",
        QRegularExpression::UseUnicodePropertiesOption);
    Furigana found{.lines = lines};
    for (int line = 0; line < lines.size(); ++line) {
        const auto remove = [&](qsizetype at, qsizetype length, const QString &kana = {}) {
            // Matches count in the source line, which is longer by what was removed before. In
            // やす(む) the closing bracket is at 4, but at 4 - 5 + 4 = 3 once the opening one is
            // gone.
            const int start = int(at - lines[line].size() + found.lines[line].size());
            found.lines[line].remove(start, length);
            found.readings += {line, start, start, int(length), kana};
        };
        for (const auto &match : furigana.globalMatch(lines[line])) {
            const QString bracket = match.captured("bracket"), word = match.captured("word"),
                          kana = match.captured("kana");
            const auto start = match.capturedStart("bracket");
            // A lone kanji with both kinds of readings keeps them in the line, since `kana` would
            // hold only the first.
            if (word.size() == 1 && lines[line].sliced(start).contains(bothReadings)) continue;
            if (bracket.isEmpty()) {
                remove(match.capturedStart("blank"), 1);
            } else if (hasKanji(word)) {
                remove(start, bracket.size(), kana);
            } else if (bracket.contains(okurigana) && kana != word && !numbers.contains(word)) {
                remove(start, 1);
                remove(start + bracket.size() - 1, 1);
            }
        }
    }
    return found;
}

QString Furigana::of(const TermSpan &place) const {
    // 5時（ごじ） has that of the number, too
    static const QStringView numbers = u"0123456789一二三四五六七八九十百千万";
    if (place.start > 0 && numbers.contains(lines.value(place.line)[place.start - 1])) return {};
    QString known;
    int at = 0;  // in the term
    // For 食[た]べ 物[もの] this adds た, then べ up to the removed blank, which has no kana of its own,
    // then もの: たべもの.
    for (const Reading &reading : readings) {
        const int size = reading.end - place.start - at;
        if (reading.line != place.line || reading.end > place.end || size <= 0) continue;
        const QString text = lines[place.line].mid(place.start + at, size);
        if (!place.term.sliced(at).startsWith(text)) break;  // an inflected ending
        // Kana in front may lack a reading: お弁当（べんとう） skips お and gives おべんとう.
        int begin = 0;
        while (begin < size && !canBeRead(text.sliced(begin), reading.kana)) ++begin;
        known += text.first(begin) + (begin < size ? reading.kana : QString());
        at += size;
    }
    known += place.term.sliced(at);
    return at && !hasKanji(known) ? known : QString();
}

QList<TermSpan> Furigana::inText(QList<TermSpan> places) const {
    for (TermSpan &place : places) {
        const auto [line, start, end] = std::tuple(place.line, place.start, place.end);
        for (const Reading &reading : readings) {
            if (reading.line != line) continue;
            // Compares with the old start and end, so the order of the readings doesn't matter. In
            // 食（た）べる the term goes from 0 to 3 in the shortened line, and from 0 to 6 here.
            if (reading.start <= start) place.start += reading.length;
            if (reading.start < end) place.end += reading.length;
        }
    }
    return places;
}
