#pragma once
#include <QString>
#include <vector>

/// Decomposes Hangul syllables into jamo.
QString decomposeHangul(const QString &text);
/// Normalizes text like the training data of the model.
QString preprocessText(const QString &text);
/// Maps characters to the token IDs of the model. Skips unknown characters.
std::vector<int64_t> textToIds(const QString &text, const std::vector<int64_t> &index);
