#include "reading_annotations.h"
#include "core/japanese.h"
#include <QHash>
#include <QRegularExpression>
#include <QSet>

namespace {

struct Annotation {
    int start, end;  // the word
    int from, to;    // the bracket, with the spaces before it
    QString word, reading;
};

/// Those outside of code and link targets whose word has kanji.
QList<Annotation> annotationsIn(const QString &text) {
    static const QRegularExpression guarded("```[\\s\\S]*?```|`[^`]*`|\\]\\([^)]*\\)");
    static const QRegularExpression annotation("([" + QString(readableRange) +
        "]+)(\\*\\*|__|\\*|_)?([ \\t]*[（(]([ぁ-ゖァ-ヺー]+)(?:[ "
        "\\t]*[-–—/,、][ \\t]*[A-Za-zĀĪŪĒŌāīūēōâîûêôÂÎÛÊÔ '’-]+)?[)）])");
    QList<std::pair<qsizetype, qsizetype>> regions;
    for (const auto &match : guarded.globalMatch(text))
        regions.append({match.capturedStart(), match.capturedEnd()});
    QList<Annotation> found;
    for (const auto &match : annotation.globalMatch(text)) {
        const auto isIn = [&](const auto &region) {
            return match.capturedStart() < region.second && region.first < match.capturedEnd();
        };
        if (std::ranges::any_of(regions, isIn) ||
            !std::ranges::any_of(match.capturedView(1), needsReading))
            continue;
        found +=
            {int(match.capturedStart(1)), int(match.capturedEnd(1)), int(match.capturedStart(3)),
                int(match.capturedEnd(3)), match.captured(1), kataToHira(match.captured(4))};
    }
    return found;
}

QString without(QString text, const QList<std::pair<int, int>> &ranges) {
    for (auto range = ranges.rbegin(); range != ranges.rend(); ++range)
        text.remove(range->first, range->second - range->first);
    return text;
}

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
    QList<Annotation> repeating;
    QSet<QString> inQuestion;  // the text reads these words in another way, at least once
    QList<ChatReading> shown = readings;
    for (const Annotation &each : annotationsIn(text)) {
        QList<ChatReading> there;
        std::ranges::copy_if(readings, std::back_inserter(there), [&](const ChatReading &reading) {
            return reading.start >= each.start && reading.end <= each.end;
        });
        if (there.isEmpty()) continue;
        if (repeats(each, text, there)) {
            repeating += each;
            continue;
        }
        const QString word = lastWordOf(each.word);
        inQuestion += word;
        shown.removeIf([&](const ChatReading &reading) {
            return reading.start < each.end && each.end - word.size() < reading.end;
        });
    }
    shown.removeIf([&](const ChatReading &reading) { return inQuestion.contains(reading.term); });
    ReadingsAbove above{shown, {}};
    for (const Annotation &each : repeating)
        if (!inQuestion.contains(lastWordOf(each.word)))
            above.brackets.append({each.from, each.to});
    return above;
}

QString withoutRedundantReadings(QString text, const QList<ChatReading> &readings) {
    return without(text, readingsAbove(text, readings).brackets);
}
