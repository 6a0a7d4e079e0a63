#pragma once
#include "line_box.h"
#include <vector>

/// Removes lines that are furigana of another line.
void dropFurigana(std::vector<LineBox> &lines);

void putInReadingOrder(std::vector<LineBox> &lines);
