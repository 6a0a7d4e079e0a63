#pragma once
#include <QColor>
#include <QImage>

/// Blurs a shape, white on black, with a bell curve that reaches `reach` pixels far, and fills it
/// with a colour.
QImage blurred(const QImage &shape, int reach, const QColor &colour);
