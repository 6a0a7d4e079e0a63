#pragma once
#include <QPointF>
#include <array>
#include <cmath>
#include <span>
#include <vector>

/// A stroke, resampled to eight equidistant points.
using StrokeLine = std::array<QPointF, 8>;
StrokeLine resample(std::span<const QPointF> points);

/// The x and y coordinates of these points, relative to the character: 0 is the centre, the edges
/// are near ±127.
using StrokeShape = std::array<qint16, 16>;

/// Distance between two strokes, relative to the size of the character.
inline float distance(const StrokeShape &one, const StrokeShape &other) {
    int squares = 0;
    for (int i = 0; i < 16; ++i) {
        // 16 bits, so that the compiler vectorizes the loop
        const auto apart = qint16(one[i] - other[i]);
        squares += apart * apart;
    }
    return std::sqrt(float(squares) / 8) / 254;
}

/// Like `distance`, but with more weight on the length and direction of the strokes.
inline float strictDistance(const StrokeShape &one, const StrokeShape &other) {
    const float apart = distance(one, other),
                x = float(one[14] - one[0] - other[14] + other[0]) / 254,
                y = float(one[15] - one[1] - other[15] + other[1]) / 254;
    return std::sqrt(2 * apart * apart + x * x + y * y);
}

/// A character with normalized position and size, for comparison.
struct CharacterShape {
    explicit CharacterShape(std::span<const StrokeLine> lines);
    // fast writing often connects two strokes, so `joined` has each stroke connected with the next
    std::vector<StrokeShape> strokes, joined;
    double size;  // the longer side, before the normalization
};
