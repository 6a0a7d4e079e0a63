/*
 * Brings recognized text into the form used for lookups and comparisons, and checks and condenses
 * dictionary entries. Spaces are reduced line by line, then spaced-out words are joined, and last
 * counters are attached to their digits.
 */
#include "game_terms.h"
#include "core/japanese.h"
#include "domain/scan/annotations.h"
#include "domain/scan/entry_texts.h"
#include "domain/scan/segmentation_chunks.h"
#include <QRegularExpression>
#include <QUuid>

static const QString letter = QString("[ぁ-ゖァ-ヺ々〆ヵヶー") + kanjiRange + "]";

/// Removes the spaces from spaced-out words: ス テ ー タ ス.
static QString withoutGaps(QString text) {
    // The outer conditions let only runs of single letters match, so 今日 は keeps its space.
    static const QRegularExpression apart(
        "(?<!" + letter + ")" + letter + "(?:\\s+" + letter + ")+(?!" + letter + ")");
    for (auto match = apart.match(text); match.hasMatch();) {
        QString word = match.captured();
        word.removeIf([](QChar c) { return c.isSpace(); });
        text.replace(match.capturedStart(), match.capturedLength(), word);
        // The text has become shorter, so the search resumes behind the joined word, not at the
        // old end of the match.
        match = apart.match(text, match.capturedStart() + word.size());
    }
    return text;
}

/// Text recognition sets full-width digits apart: ９ 月 would be the moon.
static QString withCountersBesideDigits(QString text) {
    // Captures the counter without its suffix: in "3 日間" group 1 is 日, as 間 is a suffix only after
    // 年 or 日.
    static const QRegularExpression apart(
        QString("(?<=[0-9]) ([%1]+?)(?:[前後目]|(?<=[年日])間)?(?![%1])").arg(kanjiRange));
    for (auto match = apart.match(text); match.hasMatch();
        match = apart.match(text, match.capturedEnd() - 1))
        if (!readingOfCounter(match.captured(1)).isEmpty()) text.remove(match.capturedStart(), 1);
    return text;
}

QString normalizeGameOcrText(const QString &text) {
    static const QRegularExpression lineEnd("\r\n|\r|\n");
    QStringList lines = normalizedForSegmentation(text).split(lineEnd);
    for (QString &line : lines) line = line.simplified();
    return withCountersBesideDigits(withoutGaps(lines.join('\n').trimmed()));
}

QString gameOcrTextIdentity(const QString &text) {
    static const QRegularExpression blanks("(?<=" + letter + ")\\s+(?=" + letter + ")");
    return normalizeGameOcrText(text).remove(blanks);
}

QString gameEntryMeaning(const DictionaryResult &entry, const QString &language) {
    QStringList meanings;
    for (const DictionarySense &sense : entry.senses) {
        const QStringList korean =
            language == "ko" ? sense.koreanDefinitions.value_or(QStringList()) : QStringList();
        // The fallback is made for each sense, so the result can mix Korean and English.
        meanings += korean.isEmpty() ? sense.englishDefinitions : korean;
    }
    meanings.removeDuplicates();  // a counter has the main meaning too
    return meanings.join("; ");
}

// The length rules out the form with braces, which QUuid accepts too.
bool isUuid(const QString &id) { return id.size() == 36 && !QUuid::fromString(id).isNull(); }

bool isUsable(const DictionaryResult &entry) {
    return entry.id && isUuid(*entry.id) && !entryTerm(entry).trimmed().isEmpty();
}

QString cut(const QString &text, qsizetype most) {
    // With `most` 200 and a high surrogate at index 199, a longer text is cut to 199 units.
    return text.left(most - (text.size() > most && text[most - 1].isHighSurrogate()));
}
