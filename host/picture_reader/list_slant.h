#pragma once
#include "line_box.h"

/// The slant of a page with short rows in columns, which don't tell it by themselves.
double slantOfList(const std::vector<LineBox> &rows);
