#pragma once
#include <QString>

/// Writes romaji (Hepburn and what is usually typed instead) as kana: lower case as hiragana, upper
/// case as katakana unless only hiragana is wanted. Kana, kanji and letters that make no syllable
/// stay.
QString romajiToKana(QStringView text, bool hiraganaOnly = false);

/// The same while the learner types: `typed` is what stands before the caret. A last "n" waits, for
/// it may begin a syllable.
QString typedToKana(QStringView typed, bool hiraganaOnly = false);

/// Ends the typing: a last "n" that still waits becomes a kana.
QString flushPendingKana(const QString &text, bool hiraganaOnly = false);
