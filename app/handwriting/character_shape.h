#pragma once
#include <QPointF>
#include <array>
#include <cmath>
#include <span>
#include <vector>

/// Eight points, evenly along a stroke.
using StrokeLine = std::array<QPointF, 8>;
StrokeLine resample(std::span<const QPointF> points);

/// The x and y of those points as the character sees them: 0 is its middle, its edges are near
/// ±127.
using StrokeShape = std::array<qint16, 16>;

/// How far two strokes lie apart, beside the size of their character.
inline float distance(const StrokeShape &one, const StrokeShape &other) {
    int squares = 0;
    for (int i = 0; i < 16; ++i) {
        // kept short, so that eight are multiplied at once
        const auto apart = qint16(one[i] - other[i]);
        squares += apart * apart;
    }
    return std::sqrt(float(squares) / 8) / 254;
}

/// The same, but it minds above all how far and which way each stroke reaches.
inline float strictDistance(const StrokeShape &one, const StrokeShape &other) {
    const float apart = distance(one, other),
                x = float(one[14] - one[0] - other[14] + other[0]) / 254,
                y = float(one[15] - one[1] - other[15] + other[1]) / 254;
    return std::sqrt(2 * apart * apart + x * x + y * y);
}

/// A character as it is compared, whatever its size.
struct CharacterShape {
    explicit CharacterShape(std::span<const StrokeLine> lines);
    // whoever writes fast joins two strokes: so each but the last also comes as one with the next
    std::vector<StrokeShape> strokes, joined;
    double size;  // its longer side
};
