#pragma once
#include <QString>

/// Beginners write some words of a list in romaji. Changes these to kana, unless a line may be a
/// meaning in English: "same" is also さめ.
QString withRomajiAsKana(const QString &text);
