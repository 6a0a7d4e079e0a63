#pragma once
#include <QAccessible>

/// The range of the word that contains the character. Characters connected by a word joiner stay
/// together.
std::pair<int, int> wordOf(const QString &text, int letter);

/// The range of the character, word, sentence, paragraph… at a cursor position. Behind the last
/// character there is no other, but the last word.
std::pair<int, int> pieceAt(const QString &text, int place, QAccessible::TextBoundaryType type);
