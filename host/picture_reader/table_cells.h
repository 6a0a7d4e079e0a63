#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Where a row of a table has no cell in a column, although the next one has: a word without its
/// meaning, perhaps.
std::vector<LineBox> missedCells(const std::vector<LineBox> &rows);

/// Separates the cells of a table that were detected as one row, where other rows begin: the
/// Korean meaning beside a word would be read as Japanese letters otherwise.
std::vector<LineBox> separateCells(const QImage &grey, const std::vector<LineBox> &rows);
