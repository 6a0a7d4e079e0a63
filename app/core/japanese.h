#pragma once
#include <QString>

// The letters of Japanese texts. What counts as a kanji depends on what for.

constexpr bool isHiragana(QChar c) { return c >= QChar(0x3040) && c <= QChar(0x309F); }
// ー and ・ too
constexpr bool isKatakana(QChar c) { return c >= QChar(0x30A0) && c <= QChar(0x30FF); }

constexpr bool isCommonKanji(QChar c) { return c >= QChar(0x4E00) && c <= QChar(0x9FAF); }
constexpr bool isRareKanji(QChar c) { return c >= QChar(0x3400) && c <= QChar(0x4DBF); }

/// In a text: every kanji there is.
constexpr bool isKanji(QChar c) {
    return (c >= QChar(0x4E00) && c <= QChar(0x9FFF)) || isRareKanji(c);
}
/// The same for a regular expression, between square brackets.
inline constexpr auto kanjiRange = "一-鿿㐀-䶿";

/// For the learner: one that can be looked up, and is worth writing by hand.
constexpr bool isKanjiToLearn(QChar c) { return isCommonKanji(c) || isRareKanji(c); }

/// For a reading: what is said otherwise than it is written.
constexpr bool needsReading(QChar c) { return isCommonKanji(c) || c == u'々' || c == u'〆'; }
/// The letters of a word that may have one, for a regular expression.
inline constexpr auto readableRange = "一-\\x{9FAF}々〆ヵヶぁ-ゖァ-ヺー";

constexpr bool isJapanese(QChar c) { return isHiragana(c) || isKatakana(c) || isKanji(c); }
inline bool hasKanji(QStringView text) { return std::ranges::any_of(text, isKanji); }
inline bool hasKanjiToLearn(QStringView text) { return std::ranges::any_of(text, isKanjiToLearn); }

/// Writes alike what is read alike: letters of full width become plain ones, kana of half width
/// become whole.
inline QString nfkc(const QString &text) { return text.normalized(QString::NormalizationForm_KC); }

/// Writes katakana as hiragana and leaves everything else as it is.
inline QString kataToHira(QString text) {
    for (QChar &letter : text)
        if (letter >= QChar(0x30A1) && letter <= QChar(0x30F6))
            letter = QChar(letter.unicode() - 0x60);
    return text;
}

/// Writes hiragana as katakana and leaves everything else as it is.
inline QString hiraToKata(QString text) {
    for (QChar &letter : text)
        if (letter >= QChar(0x3041) && letter <= QChar(0x3096))
            letter = QChar(letter.unicode() + 0x60);
    return text;
}
