#pragma once
#include <QString>

/// Converts romaji (Hepburn and common input spellings) to kana: lower case to hiragana, upper case
/// to katakana unless `hiraganaOnly`. Leaves everything else unchanged.
QString romajiToKana(QStringView letters, bool hiraganaOnly = false);

/// The same during input: `typed` is the text before the cursor. A final "n" stays, since it may
/// begin a syllable.
QString typedToKana(QStringView typed, bool hiraganaOnly = false);

/// The reading of a word in romaji as books write it: "onna" is おんな, though typed it is おんあ,
/// and the "wa" of greetings is は.
QString readingOfRomaji(QString letters);

/// The same for a search, where blanks don't count: "ohayou gozaimasu".
QString soughtReading(const QString &letters);

/// The same if each "n" before a vowel or "y" ends a syllable: "kinyoubi" is きんようび.
QString otherReadingOfRomaji(QString letters);

/// Converts a final "n" at the end of the input.
QString flushPendingKana(const QString &text, bool hiraganaOnly = false);
