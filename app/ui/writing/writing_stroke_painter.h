#pragma once
#include "handwriting/handwriting_recognizer.h"
#include <QColor>
#include <QHash>
#include <QImage>
#include <QTransform>

/// The canvas. `scale` is the device pixel ratio.
struct WritingPaper {
    QSizeF size;
    double radius = 0;  // corner radius
    QColor ink;
    double scale = 1;
    QSizeF written = {};  // canvas size at the first stroke

    /// Scales the strokes after a resize, so that all of them stay on the canvas.
    QTransform fit() const;
};

/// Renders strokes into cached tiles, so that a new point only costs the area around it.
class WritingStrokePainter {
public:
    static constexpr int tileSize = 256;

    /// Repaints everything.
    void paint(const WritingPaper &paper, const QList<InkStroke> &strokes);
    /// Paints the last point of the last stroke.
    void paintNewest(const QList<InkStroke> &strokes);
    /// All tiles with strokes, by column and row.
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
