/*
 * Derives the columns of a table from where its rows begin, then adds cells that weren't detected
 * and divides rows that span several. Both tasks first build Columns, which measures along the
 * usual slant of the rows, so that cells below each other line up in a tilted picture too.
 * missedCells works with the boxes alone, while separateCells cuts only where the picture has a
 * wide enough blank near the beginning of a column.
 */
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
        // Compares the first and last of three neighbours and keeps the middle one. With letters
        // of 20, the starts 100, 104, 108 and 300 give one column at 104: the three lie within 10,
        // and 300 is alone. Further starts up to 20 after 104 belong to the same column.
        if (isNew && starts[i] - starts[i - 2] < 0.5 * letter) common.push_back(starts[i - 1]);
    }
    return common;
}

namespace {

/// The columns of a table that may be slanted.
struct Columns {
    LineBox page;
    double letter;
    std::vector<double> starts;  // from left to right

    // `page` and `letter` must be set before the rows are measured, since startOf and commonStarts
    // need them.
    explicit Columns(const std::vector<LineBox> &rows)
        : page{.angle = usualSlant(rows)}, letter(usualHeight(rows)) {
        for (const LineBox &row : rows)
            if (!row.column) starts.push_back(startOf(row));
        starts = commonStarts(starts, letter);
    }
    double startOf(const LineBox &row) const { return page.from(row.middle).x() - row.length / 2; }
};

}  // namespace

std::vector<LineBox> missedCells(const std::vector<LineBox> &rows) {
    const Columns columns(rows);
    const double letter = columns.letter;
    std::vector<LineBox> missed;
    for (const LineBox &row : rows) {
        const double end = columns.startOf(row);
        const auto next = std::ranges::find_if(
            columns.starts, [&](double start) { return std::abs(start - end) < 0.5 * letter; });
        // The first column has none before it, so next[-1] below is valid only after this check.
        if (row.column || next == columns.starts.begin() || next == columns.starts.end()) continue;
        const double start = next[-1], y = columns.page.from(row.middle).y();
        const auto isThere = [&](const LineBox &other) {
            const double from = columns.startOf(other);
            const bool isPart = other.length < 2 * letter && other.height < 0.75 * letter;
            return !isPart && std::abs(columns.page.from(other.middle).y() - y) < 0.7 * letter &&
                from < start + 0.7 * letter && from + other.length > start + 0.5 * letter;
        };
        // The width is checked first. It also keeps the row from finding itself, since it begins
        // at least 1.5 letters after `start`, and isThere accepts only boxes that begin within
        // 0.7.
        if (end - start < 1.5 * letter || std::ranges::any_of(rows, isThere)) continue;
        // With letters of 20 and columns at 100 and 300, the new cell reaches from 90 to 296.
        const double from = start - 0.5 * letter, to = end - 0.2 * letter;
        missed.push_back({.middle = columns.page.at((from + to) / 2, y),
            .length = to - from,
            .height = letter,
            .angle = columns.page.angle});
    }
    return missed;
}

/// Whether the column goes on above and below the row. A sentence near a table isn't in it.
static bool isInTable(
    const LineBox &row, double start, const std::vector<LineBox> &rows, const Columns &columns) {
    // Positions are taken relative to the row, where a negative y is above it.
    bool above = false, below = false;
    for (const LineBox &other : rows) {
        if (other.column || std::abs(columns.startOf(other) - start) > 0.5 * columns.letter)
            continue;
        (row.from(other.middle).y() < 0 ? above : below) = true;
    }
    return above && below;
}

/// The places in the row where it ends one cell and begins another.
static std::vector<double> bordersIn(const QImage &grey, const LineBox &row,
    const std::vector<LineBox> &rows, const Columns &columns) {
    static const int height = 44;
    std::vector<double> starts, borders;
    for (const double start : columns.starts) {
        // A row 20 high and 300 long can be divided only between 30 and 290, so that no cell
        // becomes a mere sliver.
        const double place = start - columns.startOf(row);
        if (!row.column && place > 1.5 * row.height && place < row.length - 0.5 * row.height)
            starts.push_back(start);
    }
    // Spares drawing the strip for rows that no column divides.
    if (starts.empty()) return {};
    const QImage strip = drawStrip(grey, row, height);
    // Converts between the strip and the row. If 256 columns inside the border show a row of
    // length 512, the scale is 2, and a column that begins at 100 is expected 50 columns after the
    // border.
    const double scale = row.length / (strip.width() - 2 * stripBorder);
    for (const double start : starts) {
        const int place = int((start - columns.startOf(row)) / scale) + stripBorder;
        // Looks mostly to the left, since the blank between two cells lies before the second one
        // begins.
        const Blank blank = widestBlank(strip, place - height, place + 16);
        // kana have nearly as much space between them as the cells of a narrow table, but rarely
        // where its column begins
        const bool isCell = blank.end > place && isInTable(row, start, rows, columns);
        const double betweenLetters = (isCell ? 0.3 : 0.5) * strip.height();
        if (blank.width > betweenLetters) borders.push_back((blank.middle() - stripBorder) * scale);
    }
    return borders;
}

std::vector<LineBox> separateCells(const QImage &grey, const std::vector<LineBox> &rows) {
    const Columns columns(rows);
    std::vector<LineBox> cells;
    for (const LineBox &row : rows) {
        std::vector<double> borders = bordersIn(grey, row, rows, columns);
        if (borders.empty()) {
            cells.push_back(row);
            continue;
        }
        // The end of the row closes the last cell: a border at 120 in a row of 300 gives 0 to 120
        // and 120 to 300.
        borders.push_back(row.length);
        double from = 0;
        for (const double to : borders) {
            cells.push_back(row.part(from, to));
            fitToText(grey, cells.back());
            from = to;
        }
    }
    return cells;
}
