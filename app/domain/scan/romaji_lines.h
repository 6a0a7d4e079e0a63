#pragma once
#include <QString>

/// Beginners write some words of a list in romaji. Changes these to kana, unless some line is in
/// English. A single one between Japanese ones rather is too: "home" below 家, or a heading.
QString withRomajiAsKana(const QString &text);
