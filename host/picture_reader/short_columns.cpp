#include "short_columns.h"
#include "line_strip.h"
#include <algorithm>

/// The bounding rectangles of boxes that nearly touch.
static std::vector<QRectF> blocksOf(const std::vector<LineBox> &boxes) {
    std::vector<QRectF> blocks;
    for (const LineBox &box : boxes) {
        const double rim = 0.6 * std::min(box.length, box.height);
        QRectF block = box.area();
        const auto join = [&](const QRectF &other) {
            if (!other.intersects(block.adjusted(-rim, -rim, rim, rim))) return false;
            block |= other;
            return true;
        };
        while (std::erase_if(blocks, join)) {}
        blocks.push_back(block);
    }
    return blocks;
}

/// Average space between lines.
static double gapBetween(const std::vector<LineBox> &lines) {
    if (lines.size() < 2) return 0;
    const LineBox &first = lines.front(), &last = lines.back();
    double gap = std::abs(first.from(last.middle).y()) + (first.height + last.height) / 2;
    for (const LineBox &line : lines) gap -= line.height;
    return gap / double(lines.size() - 1);
}

static double largestHeight(const std::vector<LineBox> &lines) {
    return std::ranges::max(lines, {}, &LineBox::height).height;
}

/// Shortens a column to its letters.
static void shorten(const QImage &grey, LineBox &column) {
    const LineBox across{
        .middle = column.middle, .length = column.height, .height = column.length, .angle = 0};
    const auto letters = splitAtGaps(grey, across);
    if (letters.empty()) return;
    const double top = letters.front().area().top(), bottom = letters.back().area().bottom();
    column.middle.setY((top + bottom) / 2);
    column.length = bottom - top + 0.2 * column.height;
}

/// Empty if this isn't a block of short columns: in these, more space is between the columns than
/// between the letters of each.
static std::vector<LineBox> columnsIn(const QImage &grey, const QRectF &block) {
    const LineBox whole{
        .middle = block.center(), .length = block.width(), .height = block.height(), .angle = 0};
    const auto rows = splitAtGaps(grey, whole), columns = splitAtGaps(grey, whole.asColumn());
    const double betweenRows = gapBetween(rows), betweenColumns = gapBetween(columns);
    if (betweenRows == 0 || betweenColumns < 1.2 * betweenRows) return {};
    const double letter = std::min(largestHeight(rows), largestHeight(columns));
    // more space is between the words of a menu, or the cells of a table
    const bool isTight = betweenRows < 0.4 * letter && betweenColumns < 0.9 * letter;
    if (!isTight || block.height() > 7 * letter) return {};
    auto found = separateLines(grey, whole.asColumn(), letter);
    for (LineBox &column : found) shorten(grey, column);
    return found;
}

std::vector<LineBox> withShortColumns(const QImage &grey, std::vector<LineBox> found) {
    for (const QRectF &block : blocksOf(found)) {
        const auto isInside = [&](const LineBox &box) { return block.contains(box.middle); };
        const bool isLine =
            block.width() > 4 * block.height() || block.height() > 7 * block.width();
        if (isLine || std::ranges::none_of(found, [&](const LineBox &box) {
                return !box.column && isInside(box);
            }))
            continue;
        const auto columns = columnsIn(grey, block);
        if (columns.empty()) continue;
        std::erase_if(found, isInside);
        found.insert(found.end(), columns.begin(), columns.end());
    }
    return found;
}
