#include "reading_annotations.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QHash>
#include <QRegularExpression>
#include <QSet>

namespace {

struct Annotation {
    int start, end;  // position of the word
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

/// Annotations of words with kanji, except in code and link targets.
QList<Annotation> annotationsIn(const QString &text) {
    static const QRegularExpression guarded("```[\\s\\S]*?```|`[^`]*`|\\]\\([^)]*\\)");
    // a quotation or emphasis may end between word and bracket
    static const QString word = "(?<word>[" + QString(readableRange) + "0-9０-９]+)[*_」』”’\"']*";
    static const QString more =
        "(?:[ \\t]*[-–—/／,、，:：;；·・][ \\t]*(?<more>[^()（）\\nぁ-ゖァ-ヺー]+))?";
    static const QRegularExpression annotation(
        word + "(?<bracket>[ \\t]*[（(](?<said>(?<reading>[ぁ-ゖァ-ヺー]+)" + more + ")[)）])");
    QList<std::pair<qsizetype, qsizetype>> regions;
    for (const auto &match : guarded.globalMatch(text))
        regions.append({match.capturedStart(), match.capturedEnd()});
    QList<Annotation> found;
    for (const auto &match : annotation.globalMatch(text)) {
        const auto isIn = [&](const auto &region) {
            return match.capturedStart() < region.second && region.first < match.capturedEnd();
        };
        if (std::ranges::any_of(regions, isIn) ||
            !std::ranges::any_of(match.capturedView(u"word"), needsReading))
            continue;
        const QString reading = kataToHira(match.captured("reading")),
                      more = match.captured("more");
        const bool whole = more.isEmpty() || romanizes(more, reading);
        found += {int(match.capturedStart("word")), int(match.capturedEnd("word")),
            int(match.capturedStart(whole ? "bracket" : "said")),
            int(whole ? match.capturedEnd("bracket") : match.capturedStart("more")),
            match.captured("word"), reading};
    }
    return found;
}

QString without(QString text, const QList<std::pair<int, int>> &ranges) {
    for (auto range = ranges.rbegin(); range != ranges.rend(); ++range)
        text.remove(range->first, range->second - range->first);
    return text;
}

qsizetype kanjiIn(const QString &text) { return std::ranges::count_if(text, needsReading); }

/// The last word of a run of kanji and kana: 市場 in か市場.
QString lastWordOf(const QString &run) {
    qsizetype kanji = run.size();
    while (kanji && !needsReading(run[kanji - 1])) --kanji;
    while (kanji && needsReading(run[kanji - 1])) --kanji;
    return run.sliced(kanji);
}

/// Whether a bracket repeats the last of the preceding readings.
bool repeats(const Annotation &bracket, const QString &text, const QList<ChatReading> &above) {
    QString spoken;
    QList<qsizetype> begins;  // possible start positions of a reading in it
    int at = bracket.start;
    for (const ChatReading &reading : above) {
        for (; at < reading.start; ++at) {
            begins += spoken.size();
            spoken += text[at];
        }
        begins += spoken.size();
        spoken += reading.reading;
        at = reading.end;
    }
    const qsizetype known = begins.last();
    spoken += text.mid(at, bracket.end - at);
    const qsizetype begin = spoken.size() - bracket.reading.size();
    return begin <= known && begins.contains(begin) && kataToHira(spoken).endsWith(bracket.reading);
}

}  // namespace

QString withoutGeneratedPronunciations(const QString &text) {
    const QList<Annotation> annotations = annotationsIn(text);
    QHash<QString, QSet<QString>> readings;
    for (const Annotation &each : annotations) readings[lastWordOf(each.word)] += each.reading;
    QList<std::pair<int, int>> brackets;
    for (const Annotation &each : annotations)
        if (readings[lastWordOf(each.word)].size() == 1) brackets.append({each.from, each.to});
    return without(text, brackets);
}

ReadingsAbove readingsAbove(const QString &text, const QList<ChatReading> &readings) {
    ReadingsAbove above{readings, {}};
    QList<std::pair<Annotation, QStringList>> repeating;  // with the words that they annotate
    QSet<QString> inQuestion;  // words with at least one different reading in the text
    for (const Annotation &each : annotationsIn(text)) {
        const QString word = lastWordOf(each.word);
        const qsizetype begin = each.end - word.size();
        QList<ChatReading> there;
        QStringList words;
        for (const ChatReading &reading : readings) {
            if (reading.start < each.start || reading.end > each.end) continue;
            there += reading;
            if (reading.end > begin) words += reading.term;
        }
        if (there.isEmpty()) continue;
        if (repeats(each, text, there)) {
            repeating.append({each, words});
            continue;
        }
        // if only a part of the word has known kanji readings, the bracket may be right
        if (kanjiIn(words.join("")) >= kanjiIn(word))
            inQuestion += QSet(words.begin(), words.end());
        above.readings.removeIf([&](const ChatReading &reading) {
            return reading.start < each.end && begin < reading.end;
        });
    }
    const auto isInQuestion = [&](const QString &word) { return inQuestion.contains(word); };
    above.readings.removeIf([&](const ChatReading &reading) { return isInQuestion(reading.term); });
    for (const auto &[each, words] : repeating)
        if (std::ranges::none_of(words, isInQuestion)) above.brackets.append({each.from, each.to});
    return above;
}

QString withoutRedundantReadings(QString text, const QList<ChatReading> &readings) {
    return without(text, readingsAbove(text, readings).brackets);
}
