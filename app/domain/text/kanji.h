#pragma once
#include <QString>

/// A kanji that can be looked up. The repeat mark 々 is none.
constexpr bool isKanjiRune(char32_t letter) {
    return (letter >= 0x4E00 && letter <= 0x9FAF) || (letter >= 0x3400 && letter <= 0x4DBF);
}

inline bool hasKanji(const QString &text) {
    return std::any_of(
        text.begin(), text.end(), [](QChar letter) { return isKanjiRune(letter.unicode()); });
}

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
