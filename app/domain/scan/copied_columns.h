#pragma once
#include <QString>

/// Puts the columns of a list beside each other if they stand below each other, as PDF documents
/// copy them: all words, then their readings, then all meanings.
QString joinCopiedColumns(const QString &text);
