/*
 * Cuts text boxes that hold several rows or columns into one box for each, using the picture's
 * grey values. Both entry points measure the usual letter height first, since the thresholds are
 * multiples of it. For rows, tall boxes are split and fitted again, then pieces overlapping along
 * a row are parted at the blank between them. For columns, boxes are grouped into bubbles, each
 * bubble is split as a whole, and the resulting columns are shortened to the boxes found there.
 */
#include "separated_lines.h"
#include "line_strip.h"
#include "reading_order.h"
#include "squares.h"

/// The blank between two pieces of a row that overlap between these places. Without one, it is
/// before the letter that is in both.
static std::pair<double, double> blankBetween(
    const QImage &grey, const LineBox &row, double from, double to) {
    const LineBox around = row.part(from - row.height, to + row.height);
    const QImage strip = drawStrip(grey, around, 44);
    const Blank blank = widestBlank(strip, stripBorder, strip.width() - stripBorder);
    if (blank.width < 0.4 * strip.height()) return {from, from};
    // Converts pixels of the strip, without its borders, back to lengths along the row.
    const double scale = around.length / (strip.width() - 2 * stripBorder),
                 end = from - row.height + (blank.end - stripBorder) * scale;
    return {end - blank.width * scale, end};
}

static void separatePieces(const QImage &grey, LineBox &row, std::vector<LineBox> &rows) {
    for (LineBox &next : rows) {
        const QPointF begin = row.from(next.at(-next.length / 2, 0)),
                      end = row.from(next.at(next.length / 2, 0));
        // The next piece must begin in the second half of this row and end beyond it. This also
        // rules out the row itself, which begins at a negative x.
        const bool isBehind = std::abs(begin.y()) < 0.3 * row.height && begin.x() > 0 &&
            begin.x() < row.length / 2 && end.x() > row.length / 2;
        if (row.column || next.column || !isBehind) continue;
        const double start = row.length / 2 + begin.x();
        const auto [from, to] = blankBetween(grey, row, start, row.length);
        // Both pieces keep a little of the blank, but at most half, so that they don't overlap.
        // With a height of 20 and a blank from 170 to 180, the rim is 3: the row ends at 173 and
        // the next piece begins at 177.
        const double rim = std::min(0.15 * row.height, (to - from) / 2);
        row = row.part(0, from + rim);
        next = next.part(to - rim - start, next.length);
    }
}

/// Whether the box has only one row, perhaps in larger letters than the others. Furigana would
/// stand above the part that was found.
static bool isSingleRow(const LineBox &box, const std::vector<LineBox> &parts, double letter) {
    if (parts.size() > 1) return false;
    // The space in the box under the part. With letters of 20, a box of 40 and a centred part of
    // 20, it is 10, which is more than 9, so the box stays whole.
    const double below =
        (box.height - parts.front().height) / 2 - box.from(parts.front().middle).y();
    return box.height < 1.6 * letter || below > 0.45 * letter;
}

std::vector<LineBox> separateRows(const QImage &grey, const std::vector<LineBox> &fitted) {
    const double letter = usualHeight(fitted);
    std::vector<LineBox> rows;
    for (const LineBox &box : fitted) {
        const bool isJoined = box.height > 1.3 * letter;
        auto parts = isJoined ? separateLines(grey, box, letter) : std::vector{box};
        if (isSingleRow(box, parts, letter)) parts = {box};
        else
            for (LineBox &part : parts) fitToText(grey, part);
        rows.insert(rows.end(), parts.begin(), parts.end());
    }
    // Needs all rows to be gathered, as it changes both neighbours in place.
    for (LineBox &row : rows) separatePieces(grey, row, rows);
    return rows;
}

/// Distance of a box from the middle of a column, across the text.
static double distance(const LineBox &column, const LineBox &box) {
    return std::abs(column.from(box.middle).y());
}

/// Shortens a column, which is as long as its bubble, to the boxes that have a part of it.
static void shorten(LineBox &column, const std::vector<LineBox> &boxes, double letter) {
    double top = INFINITY, bottom = -INFINITY;
    for (const LineBox &box : boxes) {
        const QSizeF size = box.area().size();
        // Skips boxes that share less than 0.6 of a letter with the column's width.
        if (distance(column, box) > (column.height + size.width()) / 2 - 0.6 * letter) continue;
        const double middle = column.from(box.middle).x();
        top = std::min(top, middle - size.height() / 2);
        bottom = std::max(bottom, middle + size.height() / 2);
    }
    // No box belongs to the column, so it keeps its length.
    if (top > bottom) return;
    column.middle = column.at((top + bottom) / 2, 0);
    column.length = bottom - top;
}

static std::vector<LineBox> columnsOf(
    const QImage &grey, const Bubble &bubble, double letter, double angle) {
    const LineBox whole{.middle = bubble.area.center(),
        .length = bubble.area.height(),
        .height = bubble.area.width(),
        .angle = angle,
        .column = true};
    std::vector<LineBox> columns = separateLines(grey, whole, letter);
    if (columns.size() < 2) return bubble.columns;
    for (LineBox &column : columns) shorten(column, bubble.columns, letter);
    // Found boxes that no separated column covers are added again, so that their text isn't lost.
    const auto isMissing = [&](const LineBox &box) {
        return std::ranges::none_of(
            columns, [&](const LineBox &column) { return distance(column, box) < 0.8 * letter; });
    };
    std::ranges::copy_if(bubble.columns, std::back_inserter(columns), isMissing);
    return columns;
}

std::vector<LineBox> separateColumns(
    const QImage &grey, const std::vector<LineBox> &found, const std::vector<LineBox> &fitted) {
    const double letter = usualHeight(fitted), angle = usualAngle(fitted);
    std::vector<LineBox> lines, columns;
    for (const LineBox &box : found) {
        // short columns side by side look like a row
        const bool isRow = !box.column && box.length > 3 * box.height;
        (isRow ? lines : columns).push_back(box);
    }
    for (const Bubble &bubble : bubblesOf(columns)) {
        std::vector<LineBox> within = fitted;
        std::erase_if(
            within, [&](const LineBox &box) { return !bubble.area.contains(box.middle); });
        // An empty list has a usual height of 0, so the page's is taken instead.
        const double smaller = within.empty() ? letter : std::min(letter, usualHeight(within));
        const auto parts = columnsOf(grey, bubble, smaller, angle);
        lines.insert(lines.end(), parts.begin(), parts.end());
    }
    return lines;
}
