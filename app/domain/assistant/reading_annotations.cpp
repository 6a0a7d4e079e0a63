#include "reading_annotations.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QHash>
#include <QRegularExpression>
#include <QSet>

namespace {

struct Annotation {
    int start, end;  // the word
    int from, to;    // what says its reading: the bracket, unless that says more
    QString word, reading;
};

/// Whether Latin letters say a reading once more: kyō for きょう. Long vowels are written in many
/// ways.
bool romanizes(const QString &latin, QString reading) {
    static const QRegularExpression noLetter("[^A-Za-z]"), vowel("(?!^)[あいうえおー]");
    const QString letters = latin.normalized(QString::NormalizationForm_D).remove(noLetter);
    return romajiToKana(letters + '\'', true).remove('\'').remove(vowel) == reading.remove(vowel);
}

/// Those outside of code and link targets whose word has kanji.
QList<Annotation> annotationsIn(const QString &text) {
    static const QRegularExpression guarded("```[\\s\\S]*?```|`[^`]*`|\\]\\([^)]*\\)");
    // behind the word a quotation or an emphasis may end
    static const QRegularExpression annotation("(?<word>[" + QString(readableRange) +
        "]+)[*_」』”’\"']*(?<bracket>[ \\t]*[（(](?<said>(?<reading>[ぁ-ゖァ-ヺー]+)(?:[ \\t]*"
        "[-–—/／,、，:：;；·・][ \\t]*(?<more>[^()（）\\nぁ-ゖァ-ヺー]+))?)[)）])");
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

/// The word itself, without what stands before it: 市場 in か市場.
QString lastWordOf(const QString &run) {
    qsizetype kanji = run.size();
    while (kanji && !needsReading(run[kanji - 1])) --kanji;
    while (kanji && needsReading(run[kanji - 1])) --kanji;
    return run.sliced(kanji);
}

/// Whether a bracket behind these readings says the same as the last of them.
bool repeats(const Annotation &bracket, const QString &text, const QList<ChatReading> &above) {
    QString spoken;
    QList<qsizetype> begins;  // where in it a reading may begin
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
    QList<std::pair<Annotation, QStringList>> repeating;  // with the words that they are about
    QSet<QString> inQuestion;  // the text reads these words in another way, at least once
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
        // a word of which only a part is known may be read as the bracket says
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
