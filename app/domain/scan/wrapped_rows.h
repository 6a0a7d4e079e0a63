#pragma once
#include <QString>

/// Joins words that were wrapped at the end of a row, which has at least `shortest` letters, or is
/// as long as most others. Menus and lists keep their rows.
QString joinWrappedRows(const QString &text, double shortest = 10);
