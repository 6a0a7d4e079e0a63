#pragma once
#include <QString>

/// Replaces a word by "____". Leaves other words that contain it, such as 歯医者 for 歯, unless it
/// is nowhere else.
QString maskSentence(const QString &sentence, const QString &word);
