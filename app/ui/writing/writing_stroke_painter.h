#pragma once
#include "handwriting/handwriting_recognizer.h"
#include <QColor>
#include <QHash>
#include <QImage>
#include <QTransform>

/// What is written on. `scale` says how many pixels of the screen make one of the canvas.
struct WritingPaper {
    QSizeF size;
    double radius = 0;  // of its corners
    QColor ink;
    double scale = 1;
    QSizeF written = {};  // its size when the first stroke began

    /// Where the ink lies now: all of it stays on the paper, whatever size that has become.
    QTransform fit() const;
};

/// Keeps what was written as a picture, cut into tiles. A new point costs only what lies around it,
/// however much was written before.
class WritingStrokePainter {
public:
    static constexpr int tileSize = 256;

    /// Paints everything anew.
    void paint(const WritingPaper &paper, const QList<InkStroke> &strokes);
    /// Adds the last point of the last stroke.
    void paintNewest(const QList<InkStroke> &strokes);
    /// The tiles that were ever written on, by column and row.
    const QHash<QPoint, QImage> &tiles() const { return tiles_; }

private:
    struct Line;
    Line line(InkPoint from, InkPoint to) const;
    Line dot(InkPoint at) const;
    QRect whole() const { return {{0, 0}, (paper_.size * paper_.scale).toSize()}; }
    void repaint(QRect area, const QList<InkStroke> &strokes);
    void paint(const Line &line, QRect area);
    void paintTile(QPoint place, const Line &line, QRect area);
    float room(float x, float y) const;

    WritingPaper paper_;
    QTransform toPixels_;
    QHash<QPoint, QImage> tiles_;
};
