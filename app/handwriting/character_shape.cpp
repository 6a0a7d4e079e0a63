/*
 * Brings strokes to a common size and position, as small integers around 0. resample() reduces a
 * path to eight points at equal steps along it. The constructor takes such lines, centres and
 * scales them by their common bounding box, and also stores each pair of successive strokes joined
 * into one.
 */
#include "character_shape.h"
#include <algorithm>

static double length(QPointF way) { return std::hypot(way.x(), way.y()); }

StrokeLine resample(std::span<const QPointF> points) {
    double whole = 0, before = 0;
    for (size_t i = 1; i < points.size(); ++i) whole += length(points[i] - points[i - 1]);
    StrokeLine line;
    // Covers the last point, which the loop never sets, and all points of a path without length.
    // Needs at least one point.
    line.fill(points.back());
    for (size_t i = 1, next = 0; i < points.size(); ++i) {
        const QPointF way = points[i] - points[i - 1];
        const double piece = length(way);
        for (; next < 7 && whole * double(next) / 7 < before + piece; ++next)
            line[next] = points[i - 1] + way * ((whole * double(next) / 7 - before) / piece);
        before += piece;
    }
    return line;
}

CharacterShape::CharacterShape(std::span<const StrokeLine> lines) {
    double left = 1e9, right = -1e9, top = 1e9, bottom = -1e9;
    for (const StrokeLine &line : lines)
        for (const QPointF &point : line) {
            left = std::min(left, point.x()), right = std::max(right, point.x());
            top = std::min(top, point.y()), bottom = std::max(bottom, point.y());
        }
    // The minimum keeps the scale finite for a single dot.
    size = std::max({right - left, bottom - top, 0.001});
    // Scales width and height by the geometric mean of preserving and removing the aspect ratio,
    // since handwriting varies in width. The minimum of a quarter keeps 一 flat.
    const auto scale = [this](double side) {
        // 100 wide and 25 high gives 2.54 and 5.08, so x runs to ±127 and y to ±63.5.
        return 254 / std::sqrt(std::max(side, size / 4) * size);
    };
    const auto shape = [&, x = scale(right - left), y = scale(bottom - top)](
                           const StrokeLine &line) {
        StrokeShape shape;
        for (size_t i = 0; i < line.size(); ++i) {
            shape[2 * i] = qint16(std::lround((line[i].x() - (left + right) / 2) * x));
            shape[2 * i + 1] = qint16(std::lround((line[i].y() - (top + bottom) / 2) * y));
        }
        return shape;
    };
    for (size_t i = 0; i < lines.size(); ++i) {
        strokes.push_back(shape(lines[i]));
        if (i + 1 == lines.size()) break;
        std::array<QPointF, 16> both;
        std::copy(lines[i + 1].begin(), lines[i + 1].end(),
            std::copy(lines[i].begin(), lines[i].end(), both.begin()));
        // The gap between the two strokes counts as if drawn, and the same scale as for single
        // strokes applies.
        joined.push_back(shape(resample(both)));
    }
}
