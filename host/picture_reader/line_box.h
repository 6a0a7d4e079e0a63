#pragma once
#include <QRectF>
#include <cmath>

/// A rotated bounding box of a text line. The text runs along its length.
struct LineBox {
    QPointF middle;
    double length, height;
    double angle;           // clockwise, in radians
    bool column = false;    // vertical text
    bool outlined = false;  // light letters that may be told from the ground by their outline alone

    LineBox asColumn() const {
        return {.middle = middle,
            .length = height,
            .height = length,
            .angle = angle + M_PI / 2,
            .column = true};
    }
    /// Approximate bounding rectangle in the image.
    QRectF area() const {
        const QSizeF size = column ? QSizeF(height, length) : QSizeF(length, height);
        return {middle - QPointF(size.width(), size.height()) / 2, size};
    }
    /// The part between these distances from its begin.
    LineBox part(double from, double to) const {
        LineBox part = *this;
        part.middle = at((from + to - length) / 2, 0);
        part.length = to - from;
        return part;
    }
    /// Converts coordinates relative to the centre of the box to image coordinates.
    QPointF at(double along, double across) const {
        const double c = std::cos(angle), s = std::sin(angle);
        return {middle.x() + along * c - across * s, middle.y() + along * s + across * c};
    }
    /// Converts image coordinates to coordinates relative to the centre of the box.
    QPointF from(QPointF place) const {
        const double c = std::cos(angle), s = std::sin(angle), x = place.x() - middle.x(),
                     y = place.y() - middle.y();
        return {x * c + y * s, y * c - x * s};
    }
};
