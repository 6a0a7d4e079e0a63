#pragma once
#include <QStringList>

/// Cuts a text into pieces that the server accepts when it is to find the words. Lines stay
/// together where they fit.
QStringList chunkForSegmentation(const QString &text);
