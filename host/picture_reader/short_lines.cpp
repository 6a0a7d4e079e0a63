#include "short_lines.h"
#include "ink_runs.h"
#include "line_strip.h"
#include "reading_order.h"
#include <algorithm>

/// The box as if the page was upright.
static QRectF straightened(const LineBox &page, LineBox box) {
    box.middle = page.from(box.middle);
    return box.area();
}

/// The bounding rectangles of boxes that nearly touch, on the upright page.
static std::vector<QRectF> blocksOf(const LineBox &page, const std::vector<LineBox> &boxes) {
    std::vector<QRectF> blocks;
    for (const LineBox &box : boxes) {
        const double rim = 0.6 * std::min(box.length, box.height);
        QRectF block = straightened(page, box);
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

namespace {

/// Average space between the runs.
double gapIn(const Runs &runs) {
    if (runs.size() < 2) return 0;
    int gaps = runs.back().to - runs.front().from;
    for (const Run &run : runs) gaps -= run.size();
    return gaps / double(runs.size() - 1);
}

int longest(const Runs &runs) { return std::ranges::max(runs, {}, &Run::size).size(); }

/// Shortens a column to its letters.
void shorten(const QImage &grey, LineBox &column) {
    const LineBox area{.middle = column.middle,
        .length = column.height,
        .height = column.length,
        .angle = column.angle - M_PI / 2};
    const Runs letters = textIn(grey, area).rows;
    if (letters.empty()) return;
    const int top = letters.front().from, bottom = letters.back().to;
    column.middle = column.at((top + bottom - column.length) / 2, 0);
    column.length = bottom - top;
}

/// Empty if this isn't a block of short columns: in these, more space is between the columns than
/// between the letters of each.
std::vector<LineBox> columnsIn(const QImage &grey, const LineBox &block) {
    const Text text = textIn(grey, block);
    const double betweenRows = gapIn(text.rows), betweenColumns = gapIn(text.columns);
    if (betweenRows == 0 || betweenColumns < 1.2 * betweenRows) return {};
    const double letter = std::min(longest(text.rows), longest(text.columns));
    // more space is between the words of a menu, or the cells of a table
    const bool isTight = betweenRows < 0.4 * letter && betweenColumns < 0.9 * letter;
    if (!isTight || block.height > 7 * letter) return {};
    // a single row, with furigana or strokes that stand apart
    const int height = text.rows.back().to - text.rows.front().from;
    if (height < 1.8 * longest(text.columns)) return {};
    auto columns = separateLines(grey, block.asColumn(), letter);
    for (LineBox &column : columns) shorten(grey, column);
    return columns;
}

/// Joins the strokes of letters such as 二, which stand apart.
Runs lettersOf(const Runs &strokes, double letter) {
    Runs letters;
    for (const Run &stroke : strokes) {
        if (letters.empty() || stroke.to - letters.back().from > 1.1 * letter)
            letters.push_back(stroke);
        else letters.back().to = stroke.to;
    }
    return letters;
}

/// Without the furigana right above single kanji, with which they look like columns.
Runs withoutFurigana(const Runs &rows, double letter) {
    Runs words;
    for (const Run &row : rows) {
        const bool hasFurigana = !words.empty() && words.back().size() > 0.2 * row.size() &&
            words.back().size() < 0.6 * row.size() && row.from - words.back().to < 0.33 * letter;
        if (hasFurigana) words.back() = row;
        else words.push_back(row);
    }
    return words;
}

/// Empty if this isn't a list of short words: in these, more space is between the rows than between
/// the letters of each. Words of a single letter are further apart than the letters of a column, or
/// have other rows beside them.
std::vector<LineBox> rowsIn(const QImage &grey, const LineBox &block, size_t rowsBeside) {
    const Text text = textIn(grey, block);
    if (text.rows.empty() || text.columns.empty()) return {};
    const double letter = std::min(longest(text.rows), longest(text.columns));
    Runs rows = lettersOf(text.rows, letter);
    const double space = gapIn(rows) / letter;
    const int width = text.columns.back().to - text.columns.front().from;
    const bool mayBeColumn = width < 1.6 * letter && 2 * rowsBeside < rows.size();
    const double leastSpace = mayBeColumn ? 0.6 : 0.33;
    const size_t fewest = space > 1 ? 2 : 4;
    const bool isList = space > leastSpace && rows.size() >= fewest;
    const Runs words = withoutFurigana(rows, letter);
    if (words.size() < rows.size() && rowsBeside >= words.size()) rows = words;
    else if (!isList || gapIn(rows) < 1.5 * gapIn(text.columns)) return {};
    std::vector<LineBox> lines;
    for (const Run &row : rows) {
        LineBox line = block;
        line.height = row.size() + 0.2 * letter;
        line.middle = block.at(0, (row.from + row.to - block.height) / 2);
        const Runs letters = textIn(grey, line).columns;
        if (letters.empty()) continue;
        const int left = letters.front().from, right = letters.back().to;
        // a single letter is read better with blanks around it
        const double rim = std::max(0.1 * letter, (1.7 * letter - right + left) / 2);
        lines.push_back(line.part(left - rim, right + rim));
    }
    return lines;
}

/// An area in the coordinates of the turned page.
LineBox boxOf(const LineBox &page, const QRectF &block) {
    return {.middle = page.at(block.center().x(), block.center().y()),
        .length = block.width(),
        .height = block.height(),
        .angle = page.angle};
}

}  // namespace

std::vector<LineBox> withShortRows(const QImage &grey, std::vector<LineBox> found) {
    std::vector<LineBox> columns = found;
    std::erase_if(columns, [](const LineBox &box) { return !box.column; });
    const LineBox page{.angle = columns.empty() ? 0 : usualAngle(columns) - M_PI / 2};
    std::vector<QRectF> blocks = blocksOf(page, columns);
    std::ranges::sort(blocks, std::greater(), &QRectF::width);  // those of longer words first
    for (const QRectF &block : blocks) {
        if (block.width() > block.height()) continue;
        const auto isBeside = [&](const LineBox &box) {
            const QPointF middle = page.from(box.middle);
            return !box.column && middle.y() > block.top() && middle.y() < block.bottom() &&
                !block.contains(middle);
        };
        const auto rows =
            rowsIn(grey, boxOf(page, block), size_t(std::ranges::count_if(found, isBeside)));
        if (rows.empty()) continue;
        std::erase_if(found, [&](const LineBox &box) {
            return block.contains(page.from(box.middle)) &&
                (box.column || box.length < block.width());
        });
        const auto isFound = [&](const LineBox &row) {
            return std::ranges::any_of(found, [&](const LineBox &box) {
                return box.area().contains(row.middle) && box.height < 1.5 * row.height;
            });
        };
        std::ranges::remove_copy_if(rows, std::back_inserter(found), isFound);
    }
    return found;
}

std::vector<LineBox> withShortColumns(const QImage &grey, std::vector<LineBox> found) {
    // only on a clearly slanted page do the boxes of different rows overlap
    const double slant = usualSlant(found);
    const LineBox page{.angle = std::abs(slant) < 0.05 ? 0 : slant};
    for (const QRectF &block : blocksOf(page, found)) {
        const auto isInside = [&](const LineBox &box) {
            return block.contains(page.from(box.middle));
        };
        const bool isLine =
            block.width() > 4 * block.height() || block.height() > 7 * block.width();
        if (isLine || std::ranges::none_of(found, [&](const LineBox &box) {
                return !box.column && isInside(box);
            }))
            continue;
        const auto columns = columnsIn(grey, boxOf(page, block));
        if (columns.empty()) continue;
        std::erase_if(found, isInside);
        found.insert(found.end(), columns.begin(), columns.end());
    }
    return found;
}
