#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Separates the cells of a table that were detected as one row, where other rows begin: the
/// Korean meaning beside a word would be read as Japanese letters otherwise.
std::vector<LineBox> separateCells(const QImage &grey, const std::vector<LineBox> &rows);
