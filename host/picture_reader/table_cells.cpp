#include "table_cells.h"
#include "line_strip.h"
#include "reading_order.h"
#include "squares.h"

/// Where the column begins that at least three rows have in common. They are sorted.
static std::vector<double> commonStarts(std::vector<double> starts, double letter) {
    std::ranges::sort(starts);
    std::vector<double> common;
    for (size_t i = 2; i < starts.size(); ++i) {
        const bool isNew = common.empty() || starts[i] - common.back() > letter;
        if (isNew && starts[i] - starts[i - 2] < 0.5 * letter) common.push_back(starts[i - 1]);
    }
    return common;
}

std::vector<LineBox> separateCells(const QImage &grey, const std::vector<LineBox> &rows) {
    const LineBox page{.angle = usualSlant(rows)};
    const auto startOf = [&](const LineBox &row) {
        return page.from(row.middle).x() - row.length / 2;
    };
    const double letter = usualHeight(rows);
    std::vector<double> starts;
    for (const LineBox &row : rows)
        if (!row.column) starts.push_back(startOf(row));
    starts = commonStarts(starts, letter);
    // Whether the column goes on above and below. A sentence near a table isn't in it.
    const auto isInTable = [&](const LineBox &row, double start) {
        bool above = false, below = false;
        for (const LineBox &other : rows) {
            if (other.column || std::abs(startOf(other) - start) > 0.5 * letter) continue;
            (row.from(other.middle).y() < 0 ? above : below) = true;
        }
        return above && below;
    };

    std::vector<LineBox> cells;
    for (const LineBox &row : rows) {
        const auto isInside = [&](double start) {
            const double place = start - startOf(row);
            return !row.column && place > 1.5 * row.height && place < row.length - 0.5 * row.height;
        };
        if (std::ranges::none_of(starts, isInside)) {
            cells.push_back(row);
            continue;
        }
        const QImage strip = drawStrip(grey, row, 44);
        const double scale = row.length / (strip.width() - 2 * stripBorder);
        double from = 0;
        const auto add = [&](double to) {
            LineBox cell = row.part(from, to);
            fitToText(grey, cell);
            cells.push_back(cell);
            from = to;
        };
        for (const double start : starts) {
            if (!isInside(start)) continue;
            const int place = int((start - startOf(row)) / scale) + stripBorder;
            const Blank blank = widestBlank(strip, place - 44, place + 16);
            // kana have nearly as much space between them as the cells of a narrow table, but
            // rarely where its column begins
            const bool isCell = blank.end > place && isInTable(row, start);
            const double betweenLetters = (isCell ? 0.3 : 0.5) * strip.height();
            if (blank.width > betweenLetters) add((blank.middle() - stripBorder) * scale);
        }
        add(row.length);
    }
    return cells;
}
