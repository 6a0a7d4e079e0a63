#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Cuts the empty boxes of a form out of a row, since they would be read as 口 or 日. What is
/// between them becomes a row of its own.
std::vector<LineBox> withoutCheckBoxes(const QImage &grey, const LineBox &row);
