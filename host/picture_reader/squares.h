#pragma once
#include <QImage>
#include <QRect>
#include <vector>

inline bool isDark(const QImage &strip, int x, int y) { return strip.constScanLine(y)[x] < 128; }

/// The frames of all empty squares in the strip of a line that are about as large as its letters,
/// from left to right: check boxes, 口 and ロ.
std::vector<QRect> squaresIn(const QImage &strip);
