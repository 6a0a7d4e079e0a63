#pragma once
#include <QString>

/// Joins words that were wrapped at the end of a row, which has at least `shortest` letters, or is
/// as long as most others. Menus and lists keep their rows, and so do choices in games. A chat has
/// none: 足りない｜かも.
QString joinWrappedRows(const QString &text, double shortest = 10, bool hasChoices = true);
