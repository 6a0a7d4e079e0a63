#pragma once
#include "line_box.h"
#include <vector>

/// Height of most of the text: the median over its length.
double usualHeight(std::vector<LineBox> lines);

/// Whether most of the text is in columns.
bool isVertical(const std::vector<LineBox> &lines);

/// Removes lines that are furigana of another line.
void dropFurigana(std::vector<LineBox> &lines);

void putInReadingOrder(std::vector<LineBox> &lines);
