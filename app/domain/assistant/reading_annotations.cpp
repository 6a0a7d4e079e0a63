#include "reading_annotations.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QHash>
#include <QRegularExpression>
#include <QSet>

namespace {

/// A bracket with the reading of the word before it.
struct Annotation {
    int runStart, wordStart, end;  // of the run of kanji and kana that ends with the word
    // position of the redundant part: the whole bracket, unless it contains more than the reading
    int from, to;
    QString word, reading;
};

/// Whether the text in Latin letters is the romanization of the reading, such as kyō for きょう.
/// Ignores the spelling of long vowels.
bool romanizes(const QString &latin, QString reading) {
    static const QRegularExpression noLetter("[^A-Za-z]"), vowel("(?!^)[あいうえおー]");
    const QString letters = latin.normalized(QString::NormalizationForm_D).remove(noLetter);
    return romajiToKana(letters + '\'', true).remove('\'').remove(vowel) == reading.remove(vowel);
}

/// The last word of a run of kanji and kana: 市場 in か市場.
QString lastWordOf(const QString &run) {
    qsizetype kanji = run.size();
    while (kanji && !needsReading(run[kanji - 1])) --kanji;
    while (kanji && needsReading(run[kanji - 1])) --kanji;
    return run.sliced(kanji);
}

/// Annotations of words with kanji, except in code and link targets.
QList<Annotation> annotationsIn(const QString &text) {
    static const QRegularExpression guarded("```[\\s\\S]*?```|`[^`]*`|\\]\\([^)]*\\)");
    // a quotation or emphasis may end between word and bracket
    static const QString run = "(?<run>[" + QString(readableRange) + "0-9０-９]+)[*_」』”’\"']*";
    static const QString more =
        "(?:[ \\t]*[-–—/／,、，:：;；·・][ \\t]*(?<more>[^()（）\\nぁ-ゖァ-ヺー]+))?";
    static const QRegularExpression annotation(
        run + "(?<bracket>[ \\t]*[（(](?<said>(?<reading>[ぁ-ゖァ-ヺー]+)" + more + ")[)）])");
    QList<std::pair<qsizetype, qsizetype>> regions;
    for (const auto &match : guarded.globalMatch(text))
        regions.append({match.capturedStart(), match.capturedEnd()});
    QList<Annotation> found;
    for (const auto &match : annotation.globalMatch(text)) {
        const auto isIn = [&](const auto &region) {
            return match.capturedStart() < region.second && region.first < match.capturedEnd();
        };
        if (std::ranges::any_of(regions, isIn) ||
            !std::ranges::any_of(match.capturedView(u"run"), needsReading))
            continue;
        const QString word = lastWordOf(match.captured("run")),
                      reading = kataToHira(match.captured("reading")),
                      more = match.captured("more");
        const bool whole = more.isEmpty() || romanizes(more, reading);
        const int end = int(match.capturedEnd("run"));
        found += {.runStart = int(match.capturedStart("run")),
            .wordStart = end - int(word.size()),
            .end = end,
            .from = int(match.capturedStart(whole ? "bracket" : "said")),
            .to = int(whole ? match.capturedEnd("bracket") : match.capturedStart("more")),
            .word = word,
            .reading = reading};
    }
    return found;
}

QString without(QString text, const QList<std::pair<int, int>> &ranges) {
    for (auto range = ranges.rbegin(); range != ranges.rend(); ++range)
        text.remove(range->first, range->second - range->first);
    return text;
}

qsizetype kanjiIn(const QString &text) { return std::ranges::count_if(text, needsReading); }

/// Whether a bracket repeats how its run ends, read with the furigana above it: たべもの after
/// 食べ物.
bool repeats(const Annotation &bracket, const QString &text, const QList<ChatReading> &above) {
    QStringList spoken;  // kana by kana, and whole readings
    int at = bracket.runStart;
    for (const ChatReading &reading : above) {
        for (; at < reading.start; ++at) spoken += text[at];
        spoken += reading.reading;
        at = reading.end;
    }
    QString end = spoken.takeLast() + text.mid(at, bracket.end - at);
    while (end.size() < bracket.reading.size() && !spoken.isEmpty()) end.prepend(spoken.takeLast());
    return kataToHira(end) == bracket.reading;
}

}  // namespace

QString withoutGeneratedPronunciations(const QString &text) {
    const QList<Annotation> annotations = annotationsIn(text);
    QHash<QString, QSet<QString>> readings;
    for (const Annotation &each : annotations) readings[each.word] += each.reading;
    QList<std::pair<int, int>> brackets;
    for (const Annotation &each : annotations)
        if (readings[each.word].size() == 1) brackets.append({each.from, each.to});
    return without(text, brackets);
}

ReadingsAbove readingsAbove(const QString &text, const QList<ChatReading> &readings) {
    ReadingsAbove shown{readings, {}};
    QList<std::pair<Annotation, QStringList>> repeating;  // with the terms that they are about
    QSet<QString> disputed;  // terms for which a bracket has another reading
    for (const Annotation &bracket : annotationsIn(text)) {
        QList<ChatReading> above = readings;
        above.removeIf([&](const ChatReading &reading) {
            return reading.start < bracket.runStart || reading.end > bracket.end;
        });
        if (above.isEmpty()) continue;
        QStringList terms;
        for (const ChatReading &reading : std::as_const(above))
            if (reading.end > bracket.wordStart) terms += reading.term;
        if (repeats(bracket, text, above)) {
            repeating.append({bracket, terms});
            continue;
        }
        // if only a part of the word has known kanji readings, the bracket may be right
        if (kanjiIn(terms.join("")) >= kanjiIn(bracket.word))
            disputed += QSet(terms.begin(), terms.end());
        shown.readings.removeIf([&](const ChatReading &reading) {
            return reading.start < bracket.end && reading.end > bracket.wordStart;
        });
    }
    const auto isDisputed = [&](const QString &term) { return disputed.contains(term); };
    shown.readings.removeIf([&](const ChatReading &reading) { return isDisputed(reading.term); });
    for (const auto &[bracket, terms] : repeating)
        if (std::ranges::none_of(terms, isDisputed))
            shown.brackets.append({bracket.from, bracket.to});
    return shown;
}

QString withoutRedundantReadings(QString text, const QList<ChatReading> &readings) {
    return without(text, readingsAbove(text, readings).brackets);
}
