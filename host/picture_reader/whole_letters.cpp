#include "whole_letters.h"
#include "line_strip.h"
#include "squares.h"
#include <algorithm>

/// Number of dark pixels in each column of a strip, without its border.
static std::vector<int> inkByColumn(const QImage &strip) {
    std::vector<int> ink(size_t(strip.width() - 2 * stripBorder));
    for (int y = stripBorder; y < strip.height() - stripBorder; ++y)
        for (size_t x = 0; x < ink.size(); ++x) ink[x] += isDark(strip, int(x) + stripBorder, y);
    return ink;
}

/// How far letters go on from the first of these columns. The next word is further away, and what
/// is as high as the row is a frame.
static int lengthOfLetters(const std::vector<int> &ink, int height) {
    const size_t near = size_t(height) / 5;
    size_t end = 0;
    for (size_t x = 0; x - end <= near; ++x) {
        int highest = 0;
        for (; x < ink.size() && ink[x]; ++x) highest = std::max(highest, ink[x]);
        if (x >= ink.size() || highest >= height - 1) break;
        if (highest) end = x;
    }
    return int(end);
}

LineBox withWholeLetters(const QImage &grey, const LineBox &row) {
    if (row.column) return row;
    const double rim = 1.2 * row.height;  // a letter
    const QImage strip = drawStrip(grey, row.part(-rim, row.length + rim), 44);
    const std::vector<int> ink = inkByColumn(strip);
    const double scale = (row.length + 2 * rim) / double(ink.size());
    const auto beside = qsizetype(rim / scale);
    const auto missing = [&](const std::vector<int> &columns) {
        const int height = strip.height() - 2 * stripBorder,
                  length = lengthOfLetters(columns, height);
        return length > height / 10 ? length * scale + 2 : 0;  // or it is legible without
    };
    return row.part(-missing({ink.rend() - beside - 1, ink.rend()}),
        row.length + missing({ink.end() - beside - 1, ink.end()}));
}
