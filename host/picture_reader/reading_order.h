#pragma once
#include "line_box.h"
#include <vector>

/// Drops lines that only tell how the kanji of another one are read.
void dropFurigana(std::vector<LineBox> &lines);

void putInReadingOrder(std::vector<LineBox> &lines);
