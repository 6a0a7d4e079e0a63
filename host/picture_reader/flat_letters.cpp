#include "flat_letters.h"
#include "ink_runs.h"

LineBox withFlatLetterBefore(const QImage &grey, const LineBox &row) {
    if (row.column) return row;
    const double letter = row.height, before = -1.25 * letter;
    const Runs strokes = textIn(grey, row.part(before, 0)).columns;
    if (strokes.empty()) return row;
    const double from = before + strokes.back().from, to = before + strokes.back().to;
    // a bullet is shorter or further away, and a longer line no letter
    const double least = to > -1 ? 0.25 * letter : 0.6 * letter;  // the box may begin within it
    if (strokes.back().from == 0 || to - from < least || to < -0.2 * letter) return row;
    const Runs heights = textIn(grey, row.part(from, to)).rows;
    const bool isFlat = heights.size() == 1 && heights[0].size() < 0.25 * letter &&
        heights[0].from > 0.25 * letter && heights[0].to < 0.75 * letter;
    return isFlat ? row.part(from - 0.1 * letter, row.length) : row;
}
