/*
 * Replaces the boxes of a compact block of text by one box per column where the spaces in the
 * picture show that it is read downwards. Boxes that nearly touch are first joined to blocks. A
 * block that isn't a plain line and has a row in it is then measured by its runs of ink, across
 * and down. If the spaces fit, it is divided and its columns are trimmed to their ink; otherwise
 * its boxes stay as they were.
 */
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
        // Each join enlarges the block, which may then reach others that were passed before, so
        // this repeats until a pass joins nothing.
        while (std::erase_if(blocks, join)) {}
        blocks.push_back(block);
    }
    return blocks;
}

namespace {

/// A range of pixels with text.
struct Run {
    int from, to;
    int size() const { return to - from; }
};
using Runs = std::vector<Run>;

/// Ignores `noise` pixels.
Runs runsOf(const std::vector<int> &ink, double noise) {
    const auto inked = [&](int pixels) { return pixels > noise; };
    Runs runs;
    // Ink of 0, 3, 4, 0, 2 with a noise of 1 gives the runs 1 to 3 and 4 to 5, where `to` is the
    // first pixel after the run.
    for (auto from = std::ranges::find_if(ink, inked); from != ink.end();) {
        const auto to = std::find_if_not(from, ink.end(), inked);
        runs.push_back({int(from - ink.begin()), int(to - ink.begin())});
        from = std::find_if(to, ink.end(), inked);
    }
    return runs;
}

/// The rows and columns of an area that have text.
struct Text {
    Runs rows, columns;
};

Text textIn(const QImage &grey, QRect area) {
    // Positions in the result count from the corner of the clipped area, not of the one asked for.
    area &= grey.rect();
    const auto forEach = [&](auto work) {
        for (int y = 0; y < area.height(); ++y) {
            const uchar *row = grey.constScanLine(area.top() + y) + area.left();
            for (int x = 0; x < area.width(); ++x) work(x, y, row[x]);
        }
    };
    int counts[256] = {}, darkest = 255, lightest = 0;
    forEach([&](int, int, int light) {
        ++counts[light];
        darkest = std::min(darkest, light);
        lightest = std::max(lightest, light);
    });
    // The commonest shade is the ground, so light text on dark is found too. With a ground of 250
    // and shades from 30 to 255, the contrast is 220, and what is below 140 is ink. A uniform area
    // has no contrast and so no ink.
    const int ground = int(std::ranges::max_element(counts) - counts);
    const int contrast = std::max(ground - darkest, lightest - ground);
    std::vector<int> rows(size_t(area.height())), columns(size_t(area.width()));
    forEach([&](int x, int y, int light) {
        const bool isInk = 2 * std::abs(light - ground) > contrast;
        rows[y] += isInk;
        columns[x] += isInk;
    });
    return {runsOf(rows, 0.01 * area.width()), runsOf(columns, 0.01 * area.height())};
}

/// Average space between the runs.
double gapIn(const Runs &runs) {
    if (runs.size() < 2) return 0;
    int gaps = runs.back().to - runs.front().from;
    for (const Run &run : runs) gaps -= run.size();
    return gaps / double(runs.size() - 1);
}

// Needs at least one run. In columnsIn, the checks of the gaps have already ruled out fewer than
// two.
int longest(const Runs &runs) { return std::ranges::max(runs, {}, &Run::size).size(); }

/// Shortens a column to its letters.
void shorten(const QImage &grey, LineBox &column) {
    const QRect area = column.area().toAlignedRect();
    const Runs letters = textIn(grey, area).rows;
    if (letters.empty()) return;
    const int top = letters.front().from, bottom = letters.back().to;
    // If the area begins above the picture, textIn clipped it, and its rows count from 0.
    column.middle.setY(std::max(0, area.top()) + (top + bottom) / 2.0);
    column.length = bottom - top;
}

/// Empty if this isn't a block of short columns: in these, more space is between the columns than
/// between the letters of each.
std::vector<LineBox> columnsIn(const QImage &grey, const QRectF &block) {
    const Text text = textIn(grey, block.toAlignedRect());
    const double betweenRows = gapIn(text.rows), betweenColumns = gapIn(text.columns);
    if (betweenRows == 0 || betweenColumns < 1.2 * betweenRows) return {};
    const double letter = std::min(longest(text.rows), longest(text.columns));
    // more space is between the words of a menu, or the cells of a table
    const bool isTight = betweenRows < 0.4 * letter && betweenColumns < 0.9 * letter;
    // With letters of 20, gaps of 5 between rows and 8 between columns pass, if the block is at
    // most 140 high.
    if (!isTight || block.height() > 7 * letter) return {};
    const LineBox whole{
        .middle = block.center(), .length = block.width(), .height = block.height(), .angle = 0};
    auto columns = separateLines(grey, whole.asColumn(), letter);
    for (LineBox &column : columns) shorten(grey, column);
    return columns;
}

}  // namespace

std::vector<LineBox> withShortColumns(const QImage &grey, std::vector<LineBox> found) {
    for (const QRectF &block : blocksOf(found)) {
        const auto isInside = [&](const LineBox &box) { return block.contains(box.middle); };
        const bool isLine =
            block.width() > 4 * block.height() || block.height() > 7 * block.width();
        // A block without any row is left alone.
        if (isLine || std::ranges::none_of(found, [&](const LineBox &box) {
                return !box.column && isInside(box);
            }))
            continue;
        const auto columns = columnsIn(grey, block);
        if (columns.empty()) continue;
        // The old boxes go only now that there are columns to take their place.
        std::erase_if(found, isInside);
        found.insert(found.end(), columns.begin(), columns.end());
    }
    return found;
}
