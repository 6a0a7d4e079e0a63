#include "game_terms.h"
#include "domain/practice/jlpt_level.h"
#include "domain/text/japanese.h"
#include "domain/text/kanji.h"
#include <QRegularExpression>

static const QString letter = "[ぁ-ゖァ-ヺ一-鿿㐀-䶿々〆ヵヶー]";

/// Letters that stand apart one by one are one word: ス テ ー タ ス.
static QString withoutGaps(QString text) {
    static const QRegularExpression apart("(?<!" + letter + ")" + letter + "(?:\\s+" + letter + ")+(?!" + letter + ")");
    for (auto match = apart.match(text); match.hasMatch();) {
        QString word = match.captured();
        word.removeIf([](QChar c) { return c.isSpace(); });
        text.replace(match.capturedStart(), match.capturedLength(), word);
        match = apart.match(text, match.capturedStart() + word.size());
    }
    return text;
}

QString normalizeGameOcrText(const QString &text) {
    static const QRegularExpression lineEnd("\r\n|\r|\n");
    QStringList lines = nfkc(text).split(lineEnd);
    for (QString &line : lines) line = line.simplified();
    return withoutGaps(lines.join('\n').trimmed());
}

QString gameOcrTextIdentity(const QString &text) {
    static const QRegularExpression blanks("(?<=" + letter + ")\\s+(?=" + letter + ")");
    return normalizeGameOcrText(text).remove(blanks);
}

QString joinWrappedRows(const QString &text) {
    const qsizetype shortest = 10;  // of rows that are full
    static const QRegularExpression ends(letter + "$"), begins("^" + letter);
    QString joined, above;
    for (const QString &row : text.split('\n')) {
        const bool goesOn = above.size() >= shortest && above.contains(ends) && row.contains(begins);
        if (!above.isEmpty() && !goesOn) joined += '\n';
        joined += row;
        above = row;
    }
    return joined;
}

static QString asRead(const QString &text) { return kataToHira(nfkc(text)); }

/// Entries that are written, read and explained alike, as 有る and 在る where the text has ある, look the same to the learner.
static bool looksLike(const DictionaryResult &a, const DictionaryResult &b) {
    return a.japanese[0] == b.japanese[0] && a.senses.value(0).englishDefinitions.value(0) == b.senses.value(0).englishDefinitions.value(0);
}

/// Of the words that sound like one in kana, that which is learnt first: あと is 後, not 跡. The dictionary's order decides among those of about one level.
static QList<DictionaryResult> likeliest(const QList<DictionaryResult> &sounding) {
    const auto stage = [](const DictionaryResult &entry) { return (parseJlpt(entry.jlpt).value_or(0) + 1) / 2; };
    const auto found = std::ranges::max_element(sounding, {}, stage);
    return found == sounding.end() ? sounding : QList{*found};
}

QList<DictionaryResult> entriesInText(const QString &term, const QString &reading, const QList<DictionaryResult> &entries) {
    QList<DictionaryResult> written, read, sounding;
    for (DictionaryResult entry : entries) {
        const auto form = std::ranges::find_if(entry.japanese, [&](const JapaneseForm &form) { return nfkc(form.word.value_or(form.reading)) == term; });
        if (form == entry.japanese.end()) {
            if (std::ranges::any_of(entry.japanese, [&](const JapaneseForm &form) { return asRead(form.reading) == asRead(reading); })) sounding += entry;
            continue;
        }
        std::rotate(entry.japanese.begin(), form, form + 1);
        if (std::ranges::any_of(written, [&](const DictionaryResult &other) { return looksLike(other, entry); })) continue;
        written += entry;
        if (asRead(entry.japanese[0].reading) == asRead(reading)) read += entry;
    }
    return !read.isEmpty() ? read : !written.isEmpty() ? written : likeliest(sounding);  // the dictionary may not know that it is written in kana
}

QString gameEntryMeaning(const DictionaryResult &entry, const QString &language) {
    QStringList meanings;
    for (const DictionarySense &sense : entry.senses) {
        const QStringList korean = language == "ko" ? sense.koreanDefinitions.value_or(QStringList()) : QStringList();
        meanings += korean.isEmpty() ? sense.englishDefinitions : korean;
    }
    return meanings.join("; ");
}
