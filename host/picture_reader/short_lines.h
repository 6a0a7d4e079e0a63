#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Finds short columns side by side, as in speech bubbles, which are detected as rows or not at
/// all. They replace the boxes there.
std::vector<LineBox> withShortColumns(const QImage &grey, std::vector<LineBox> found);

/// Finds the rows of a list of short words, which are detected as columns. They replace the boxes
/// there.
std::vector<LineBox> withShortRows(const QImage &grey, std::vector<LineBox> found);
