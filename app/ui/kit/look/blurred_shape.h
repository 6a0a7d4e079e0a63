#pragma once
#include <QColor>
#include <QImage>

/// Applies a Gaussian blur with the given radius to a white shape on black, and fills it with a
/// colour.
QImage blurred(const QImage &shape, int reach, const QColor &colour);
