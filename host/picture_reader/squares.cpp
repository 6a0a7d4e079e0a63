/*
 * Looks for squares and blanks in the strip of a text line, an image with one byte per pixel where
 * values below 128 are ink. Squares are found by flooding: squaresIn fills the background in a
 * copy, then each remaining light area, and measures the frame in the untouched strip. Blanks are
 * runs of columns without ink, and their `end` is the column after the last one. withNarrowBlanks
 * cuts the strip at what blanksIn returns, so it relies on their order from left to right.
 */
#include "squares.h"

namespace {

/// An area without ink that ends at ink on all sides.
struct Hole {
    QRect bounds;
    int size = 0;

    /// 日 and 品 have smaller ones.
    bool isSquare(int line) const {
        const int width = bounds.width(), height = bounds.height();
        return height > 0.3 * line && width > 0.2 * line && width < 1.5 * height &&
            size > 0.9 * width * height;
    }
};

/// Fills the hole with ink, so that it is found only once.
Hole takeHole(QImage &strip, QPoint start) {
    Hole hole{.bounds = QRect(start, start)};
    std::vector<QPoint> rest{start};
    while (!rest.empty()) {
        const QPoint at = rest.back();
        rest.pop_back();
        // Drops points outside the strip, ink, and points that were pushed twice, since a pixel is
        // dark once it was taken. The list replaces recursion, which could exhaust the stack on a
        // large background.
        if (!strip.rect().contains(at) || isDark(strip, at.x(), at.y())) continue;
        strip.scanLine(at.y())[at.x()] = 0;
        ++hole.size;
        hole.bounds |= QRect(at, at);
        for (const QPoint step : {QPoint(1, 0), {-1, 0}, {0, 1}, {0, -1}})
            rest.push_back(at + step);
    }
    return hole;
}

bool isBlank(const QImage &strip, int x) {
    for (int y = 0; y < strip.height(); ++y)
        if (isDark(strip, x, y)) return false;
    return true;
}

/// The outer edge of a frame around this hole.
QRect frameOf(const QImage &strip, QRect hole) {
    // Taken before the edges move, so that all four walks cross the frame at the middle of the
    // hole.
    const QPoint middle = hole.center();
    const auto isInk = [&](int x, int y) {
        return strip.rect().contains(x, y) && isDark(strip, x, y);
    };
    while (isInk(hole.left() - 1, middle.y())) hole.setLeft(hole.left() - 1);
    while (isInk(hole.right() + 1, middle.y())) hole.setRight(hole.right() + 1);
    while (isInk(middle.x(), hole.top() - 1)) hole.setTop(hole.top() - 1);
    while (isInk(middle.x(), hole.bottom() + 1)) hole.setBottom(hole.bottom() + 1);
    return hole;
}

}  // namespace

std::vector<QRect> squaresIn(const QImage &strip) {
    QImage rest = strip.copy();
    takeHole(rest, {0, 0});  // the background
    std::vector<QRect> squares;
    for (int x = 0; x < strip.width(); ++x) {
        // Going column by column yields the squares from left to right.
        for (int y = 0; y < strip.height(); ++y) {
            if (isDark(rest, x, y)) continue;
            const Hole hole = takeHole(rest, {x, y});
            if (!hole.isSquare(strip.height())) continue;
            squares.push_back(frameOf(strip, hole.bounds));
        }
    }
    return squares;
}

Blank widestBlank(const QImage &strip, int from, int to) {
    Blank widest;
    int width = 0;
    for (int x = std::max(0, from); x < std::min(to, strip.width()); ++x) {
        width = isBlank(strip, x) ? width + 1 : 0;
        // Only a wider run replaces the last one, so the leftmost of equal blanks wins. The width
        // stays 0 if each column has ink.
        if (width > widest.width) widest = {x + 1, width};
    }
    return widest;
}

std::vector<Blank> blanksIn(const QImage &strip, double least) {
    std::vector<Blank> blanks;
    int ink = -1;  // the last column with some
    for (int x = 0; x < strip.width(); ++x) {
        if (isBlank(strip, x)) continue;
        // With ink in columns 3 and 7 the blank ends at 7 and is 3 wide. Margins before the first
        // and after the last ink aren't reported.
        const int width = x - ink - 1;
        if (ink >= 0 && width >= least) blanks.push_back({x, width});
        ink = x;
    }
    return blanks;
}

/// The heights of what a column has of the strokes.
static std::vector<int> strokesIn(const QImage &strip, int x) {
    std::vector<int> heights;
    for (int y = 0; y < strip.height(); ++y) {
        if (!isDark(strip, x, y)) continue;
        if (!y || !isDark(strip, x, y - 1)) heights.push_back(0);
        ++heights.back();
    }
    return heights;
}

int flatStrokesAt(const QImage &strip, int column) {
    const int width = strip.width();
    int from = std::clamp(column, 0, width - 1), to = from;
    while (from > 0 && !isBlank(strip, from - 1)) --from;
    while (to < width && !isBlank(strip, to)) ++to;
    // In a strip 60 pixels high, the letter must cover at least 20 columns, and no stroke may be
    // higher than 12.
    if (to - from < strip.height() / 3) return 0;
    for (int x = from; x < to; ++x)
        if (std::ranges::any_of(
                strokesIn(strip, x), [&](int height) { return height > strip.height() / 5; }))
            return 0;  // 日 has upright ones
    return int(strokesIn(strip, (from + to) / 2).size());
}

QImage withNarrowBlanks(const QImage &strip, int widest) {
    QImage narrow(strip.size(), strip.format());
    int width = 0, from = 0;
    const auto copyUntil = [&](int to) {
        for (int y = 0; y < strip.height(); ++y)
            std::copy(strip.constScanLine(y) + from, strip.constScanLine(y) + to,
                narrow.scanLine(y) + width);
        width += to - from;
    };
    for (const Blank &blank : blanksIn(strip, widest)) {
        // Keeps the outer parts of the blank. With `widest` 5 and a blank from column 10 to 19, it
        // copies up to 12 and goes on from 17, which leaves 2 + 3 columns.
        copyUntil(blank.end - blank.width + widest / 2);
        from = blank.end - (widest - widest / 2);
    }
    copyUntil(strip.width());
    return narrow.copy(0, 0, width, strip.height());
}
