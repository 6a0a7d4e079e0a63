#pragma once
#include <QString>

/// Joins words that were wrapped at the end of a row. Menus and lists keep their rows.
QString joinWrappedRows(const QString &text);
