#pragma once
#include "line_box.h"
#include <vector>

/// Height of most of the text: the median over its length.
double usualHeight(const std::vector<LineBox> &lines);
/// The same for the angle of columns.
double usualAngle(std::vector<LineBox> columns);
/// The same for the angle of rows.
double usualSlant(std::vector<LineBox> rows);

/// Whether most of the text is in columns.
bool isVertical(const std::vector<LineBox> &lines);

/// Adjacent columns, as in a speech bubble.
struct Bubble {
    std::vector<LineBox> columns;
    QRectF area;
};

std::vector<Bubble> bubblesOf(const std::vector<LineBox> &columns);

/// Removes lines that are furigana of another line.
void dropFurigana(std::vector<LineBox> &lines);

void putInReadingOrder(std::vector<LineBox> &lines);
