#pragma once
#include <QImage>
#include <QRect>
#include <vector>

inline bool isDark(const QImage &strip, int x, int y) { return strip.constScanLine(y)[x] < 128; }

/// Columns of pixels without ink.
struct Blank {
    int end = 0, width = 0;
    double middle() const { return end - width / 2.0; }
};

Blank widestBlank(const QImage &strip, int from, int to);

/// Those between ink that are at least this wide, from left to right.
std::vector<Blank> blanksIn(const QImage &strip, double least);

/// Of how many strokes above each other the letter consists that is nearest to this column, such as
/// 3 for 三. 0 for letters that have others.
int flatStrokesAt(const QImage &strip, int column);

/// Narrows wider blanks between ink.
QImage withNarrowBlanks(const QImage &strip, int widest);

/// The frames of all empty squares in the strip of a line that are about as large as its letters,
/// from left to right: check boxes, 口 and ロ.
std::vector<QRect> squaresIn(const QImage &strip);
