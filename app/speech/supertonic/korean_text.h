#pragma once
#include <QString>
#include <vector>

/// Splits Hangul syllables into the letters that they are written with.
QString decomposeHangul(const QString &text);
/// Tidies a text as the voice knows texts from its training.
QString preprocessText(const QString &text);
/// The numbers by which the model knows the letters. It doesn't know all: those are left out.
std::vector<int64_t> textToIds(const QString &text, const std::vector<int64_t> &index);
