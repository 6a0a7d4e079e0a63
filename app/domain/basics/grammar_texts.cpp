#include "grammar_texts.h"
#include "domain/text/romaji_kana.h"
#include <QRegularExpression>

std::optional<int> jlptLevelFromParam(const QString &text) {
    static const QRegularExpression level("\\A[nN]?([1-5])\\z");
    const auto found = level.match(text);
    return found.hasMatch() ? std::optional(found.captured(1).toInt()) : std::nullopt;
}

QString grammarLocalized(const QString &text, const QString &textKo, AppLocale language) {
    return language == AppLocale::ko && !textKo.trimmed().isEmpty() ? textKo : text;
}

QString grammarDisplayTitle(const QString &title, const QString &titleKo, AppLocale language) {
    static const QRegularExpression romanizedGloss("\\s*[(（][^)）]*[A-Za-z][^)）]*[)）]");
    return grammarLocalized(QString(title).remove(romanizedGloss).trimmed(), titleKo, language);
}

QString grammarHiraganaReading(const QString &romaji) {
    constexpr std::pair<const char *, const char *> asWritten[] = {{"\\bdewa\\b", "deha"},
        {"\\bwa\\b", "ha"}, {"\\be\\b", "he"}, {"\\bo\\b", "wo"}, {"\\.", "。"}, {",", "、"},
        {"\\?", "？"}, {"!", "！"}};
    QString text = romaji.toLower();
    for (const auto &[romanized, written] : asWritten)
        text.replace(QRegularExpression(romanized), written);
    static const QRegularExpression blanks("\\s+", QRegularExpression::UseUnicodePropertiesOption);
    return flushPendingKana(romajiToKana(text, true), true).remove(blanks);
}
