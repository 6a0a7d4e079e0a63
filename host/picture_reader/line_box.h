#pragma once
#include <QRectF>
#include <cmath>

/// Where a line of text lies in a picture: a box around its middle, turned so that the text runs
/// along its length.
struct LineBox {
    QPointF middle;
    double length, height;
    double angle;         // of the text, clockwise
    bool column = false;  // read downwards

    LineBox asColumn() const {
        return {.middle = middle,
            .length = height,
            .height = length,
            .angle = angle + M_PI / 2,
            .column = true};
    }
    /// About where it lies in the picture.
    QRectF area() const {
        const QSizeF size = column ? QSizeF(height, length) : QSizeF(length, height);
        return {middle - QPointF(size.width(), size.height()) / 2, size};
    }
    /// The place in the picture of a point within the box, counted from the middle.
    QPointF at(double along, double across) const {
        const double c = std::cos(angle), s = std::sin(angle);
        return {middle.x() + along * c - across * s, middle.y() + along * s + across * c};
    }
    /// The other way round.
    QPointF from(QPointF place) const {
        const double c = std::cos(angle), s = std::sin(angle), x = place.x() - middle.x(),
                     y = place.y() - middle.y();
        return {x * c + y * s, y * c - x * s};
    }
};
