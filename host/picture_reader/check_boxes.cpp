#include "check_boxes.h"
#include "line_strip.h"
#include "squares.h"

/// Whether nothing touches the frame. The strokes of 口 go on below it, and the cells of a table or
/// of 田 have neighbours.
static bool standsAlone(const QImage &strip, const QRect &frame) {
    const QRect around = frame.adjusted(-2, -2, 2, 2) & strip.rect();
    int ink = 0;
    for (int y = around.top(); y <= around.bottom(); ++y)
        for (int x = around.left(); x <= around.right(); ++x)
            ink += !frame.adjusted(-1, -1, 1, 1).contains(x, y) && isDark(strip, x, y);
    return ink < 3;
}

/// Whether the next letter is as near as in a word, and the square is smaller than the letters of
/// its row, as in a handwritten 口紅, or before ー, with which no word begins: ロード.
static bool beginsWord(const QImage &strip, const QRect &square) {
    const int letter = strip.height() - 2 * stripBorder, near = 2 * letter / 5,
              next = square.right() + 2;
    return next + near < strip.width() - stripBorder &&
        widestBlank(strip, next, next + near).width < near &&
        (square.height() < 0.73 * letter || flatStrokesAt(strip, next + near) == 1);
}

std::vector<LineBox> withoutCheckBoxes(const QImage &grey, const LineBox &row) {
    if (row.column) return {row};
    const QImage strip = drawStrip(grey, row, 44);
    const double scale = row.length / (strip.width() - 2 * stripBorder);
    std::vector<LineBox> parts;
    double from = 0;
    const auto hasLetterUntil = [&](double to) { return to - from >= 0.4 * row.height; };
    const auto add = [&](double to) {
        if (hasLetterUntil(to)) parts.push_back(row.part(from, to));
    };
    for (const QRect &square : squaresIn(strip)) {
        const bool isEven = 10 * std::abs(square.width() - square.height()) < strip.height();
        if (!isEven || !standsAlone(strip, square)) continue;
        const double left = (square.left() - stripBorder) * scale;
        const Blank before = widestBlank(strip, square.left() - strip.height(), square.left());
        const bool isInWord =
            hasLetterUntil(left) ? before.width < strip.height() / 2 : beginsWord(strip, square);
        if (isInWord) continue;  // a handwritten 人口
        add(left);
        from = (square.right() + 1 - stripBorder) * scale;
    }
    add(row.length);
    return parts;
}
