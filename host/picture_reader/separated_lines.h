#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Separates rows that were detected as one because of the furigana between them. `fitted` are the
/// boxes after `fitToText`, and so is the result.
std::vector<LineBox> separateRows(const QImage &grey, const std::vector<LineBox> &fitted);

/// Finds the columns of each speech bubble anew by the space between them: in tight ones, the
/// detected boxes overlap, and contain pieces of several columns and furigana. The result is to be
/// fitted again.
std::vector<LineBox> separateColumns(
    const QImage &grey, const std::vector<LineBox> &found, const std::vector<LineBox> &fitted);
