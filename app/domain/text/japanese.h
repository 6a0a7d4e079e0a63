#pragma once
#include <QString>

// The letters of Japanese texts. Not every kanji can be looked up: kanji.h knows which.
constexpr bool isHiragana(QChar c) { return c >= QChar(0x3040) && c <= QChar(0x309F); }
// ー and ・ too
constexpr bool isKatakana(QChar c) { return c >= QChar(0x30A0) && c <= QChar(0x30FF); }
constexpr bool isKanji(QChar c) {
    return (c >= QChar(0x4E00) && c <= QChar(0x9FFF)) || (c >= QChar(0x3400) && c <= QChar(0x4DBF));
}
constexpr bool isJapanese(QChar c) { return isHiragana(c) || isKatakana(c) || isKanji(c); }

/// Writes alike what is read alike: letters of full width become plain ones, kana of half width
/// become whole.
inline QString nfkc(const QString &text) { return text.normalized(QString::NormalizationForm_KC); }
