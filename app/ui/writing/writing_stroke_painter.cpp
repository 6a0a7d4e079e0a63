#include "writing_stroke_painter.h"
#include <cmath>

QTransform WritingPaper::fit() const {
    if (written.isEmpty() || size.isEmpty()) return {};
    const double growth =
        std::min(size.width() / written.width(), size.height() / written.height());
    return QTransform::fromTranslate(-written.width() / 2, -written.height() / 2) *
        QTransform::fromScale(growth, growth) *
        QTransform::fromTranslate(size.width() / 2, size.height() / 2);
}

/// A line segment with round caps, in pixels.
struct WritingStrokePainter::Line {
    float x, y, wayX, wayY;
    float reach;  // maximum distance from the centre line

    QRect box() const {
        return QRectF(x, y, wayX, wayY)
            .normalized()
            .adjusted(-reach, -reach, reach, reach)
            .toAlignedRect();
    }
    /// Coverage of the pixel at a point, for antialiasing.
    float covers(float atX, float atY) const {
        const float fromX = atX - x, fromY = atY - y, square = wayX * wayX + wayY * wayY;
        const float part =
            square > 0 ? std::clamp((fromX * wayX + fromY * wayY) / square, 0.f, 1.f) : 0;
        const float asideX = fromX - part * wayX, asideY = fromY - part * wayY;
        return std::min(1.f, reach - std::sqrt(asideX * asideX + asideY * asideY));
    }
};

WritingStrokePainter::Line WritingStrokePainter::line(InkPoint from, InkPoint to) const {
    const QPointF start = toPixels_.map(QPointF(from.x, from.y)),
                  way = toPixels_.map(QPointF(to.x, to.y)) - start;
    return {float(start.x()), float(start.y()), float(way.x()), float(way.y()),
        float(3.5 / 2 * paper_.scale + 0.5)};
}

WritingStrokePainter::Line WritingStrokePainter::dot(InkPoint at) const {
    Line dot = line(at, at);
    dot.reach = float(5.6 / 2 * paper_.scale + 0.5);
    return dot;
}

void WritingStrokePainter::paint(const WritingPaper &paper, const QList<InkStroke> &strokes) {
    paper_ = paper;
    toPixels_ = paper.fit() * QTransform::fromScale(paper.scale, paper.scale);
    for (QImage &tile : tiles_) tile.fill(0);  // clears tiles outside of a smaller canvas
    repaint(whole(), strokes);
}

void WritingStrokePainter::paintNewest(const QList<InkStroke> &strokes) {
    const auto &points = strokes.last().points;
    if (points.size() == 1) return paint(dot(points[0]), whole());
    // replaces the first point by a line, which is thinner
    if (points.size() == 2) repaint(dot(points[0]).box(), strokes);
    paint(line(points[points.size() - 2], points.last()), whole());
}

void WritingStrokePainter::repaint(QRect area, const QList<InkStroke> &strokes) {
    for (auto tile = tiles_.begin(); tile != tiles_.end(); ++tile) {
        const QRect part = area.translated(-tile.key() * tileSize) & tile->rect();
        for (int y = part.top(); y <= part.bottom(); ++y)
            std::fill_n(reinterpret_cast<QRgb *>(tile->scanLine(y)) + part.left(), part.width(), 0);
    }
    for (const auto &[points] : strokes) {
        if (points.size() == 1) paint(dot(points[0]), area);
        for (qsizetype i = 1; i < points.size(); ++i) paint(line(points[i - 1], points[i]), area);
    }
}

void WritingStrokePainter::paint(const Line &line, QRect area) {
    const QRect box = line.box() & area & whole();
    if (box.isEmpty()) return;
    // halving long diagonal lines greatly reduces the area to check
    if (std::hypot(line.wayX, line.wayY) > 64) {
        Line half{line.x, line.y, line.wayX / 2, line.wayY / 2, line.reach};
        paint(half, area);
        half.x += half.wayX;
        half.y += half.wayY;
        return paint(half, area);
    }
    for (int row = box.top() / tileSize; row <= box.bottom() / tileSize; ++row)
        for (int column = box.left() / tileSize; column <= box.right() / tileSize; ++column)
            paintTile({column, row}, line, box);
}

/// Blends by maximum, so that the segments of a stroke join without a seam.
void WritingStrokePainter::paintTile(QPoint place, const Line &line, QRect area) {
    QImage &tile = tiles_[place];
    if (tile.isNull()) {
        tile = QImage(tileSize, tileSize, QImage::Format_ARGB32_Premultiplied);
        tile.fill(0);
    }
    const QPoint corner = place * tileSize;
    const QRgb ink = paper_.ink.rgb() & RGB_MASK;
    area = area.translated(-corner) & tile.rect();
    for (int y = area.top(); y <= area.bottom(); ++y) {
        auto *pixels = reinterpret_cast<QRgb *>(tile.scanLine(y));
        for (int x = area.left(); x <= area.right(); ++x) {
            const float atX = float(corner.x() + x) + 0.5f, atY = float(corner.y() + y) + 0.5f;
            const float covered = line.covers(atX, atY);
            if (covered > 0)
                pixels[x] = std::max(pixels[x],
                    qPremultiply(ink | QRgb(255 * std::min(covered, room(atX, atY))) << 24));
        }
    }
}

/// Coverage of a pixel by the canvas with its rounded corners.
float WritingStrokePainter::room(float x, float y) const {
    const auto radius = float(paper_.radius * paper_.scale),
               width = float(paper_.size.width() * paper_.scale),
               height = float(paper_.size.height() * paper_.scale);
    const float outX = std::max(radius - x, x - width + radius),
                outY = std::max(radius - y, y - height + radius);
    return outX <= 0 || outY <= 0 ? 1
                                  : std::clamp(radius + 0.5f - std::hypot(outX, outY), 0.f, 1.f);
}
