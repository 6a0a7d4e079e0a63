#pragma once
#include <QString>
#include <array>
#include <vector>

constexpr int shapeCells = 8, shapeDirections = 4;

/// What a letter looks like, whatever its font: how many edges of each direction are in each cell.
struct Shape {
    std::array<qint16, shapeCells * shapeCells * shapeDirections> edges = {};
    float width = 0, height = 0;  // of its ink
};

/// Brightness inverted: 0 is paper, 1 is ink.
struct Ink {
    int width, height;
    std::vector<float> dark;
    float at(int x, int y) const {
        return x < 0 || y < 0 || x >= width || y >= height ? 0 : dark[size_t(y * width + x)];
    }
};

/// Sizes are relative to `letter`, the side of a full square.
Shape shapeOf(const Ink &ink, double letter);

/// All letters of the Japanese standard in common fonts, for comparing them with seen ones.
class LetterShapes {
public:
    /// Draws them at the first call, which takes a second.
    static const LetterShapes &all();
    struct Match {
        QChar letter;
        double alike = 0;
    };
    /// The most similar letter.
    Match find(const Shape &shape) const;
    /// At most 1.
    double likenessTo(QChar letter, const Shape &shape) const;

private:
    LetterShapes();
    QString letters_;
    std::vector<Shape> shapes_;  // of each letter, one for each font
};
