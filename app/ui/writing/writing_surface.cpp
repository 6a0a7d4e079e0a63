/*
 * Turns pointer events into strokes held by the controller and shows them as textured tiles in the
 * scene graph. Input passes through write(), which maps each position to the canvas as it was at
 * the first stroke, and the controller's signals then ask for a frame. A new point is painted into
 * the tiles at once. Changes of look, size or scene only set stale_, and updatePaintNode()
 * repaints everything before it uploads.
 */
#include "writing_surface.h"
#include <QQuickWindow>
#include <QSGImageNode>

WritingSurface::WritingSurface() {
    setFlag(ItemHasContents);
    setAcceptedMouseButtons(Qt::AllButtons);
    setAcceptTouchEvents(true);
    setKeepMouseGrab(true);  // a scroll view must not grab the pen
    setKeepTouchGrab(true);
    setCursor(Qt::CrossCursor);
    connect(this, &WritingSurface::looksChanged, this, &WritingSurface::repaintAll);
}

// QML sets the required controller after the constructor has run, so its signals can't be
// connected before this point.
void WritingSurface::componentComplete() {
    QQuickItem::componentComplete();
    connect(controller_, &WritingCanvasController::extended, this, &WritingSurface::paintNewest);
    connect(controller_, &WritingCanvasController::shortened, this, &WritingSurface::repaintAll);
    connect(
        controller_, &WritingCanvasController::shortened, this, &WritingSurface::writtenChanged);
}

void WritingSurface::touchEvent(QTouchEvent *event) {
    for (const QEventPoint &point : event->points()) {
        // with several fingers down, Qt sends the press again
        const bool toldBefore =
            point.state() == QEventPoint::Pressed && event->exclusiveGrabber(point) == this;
        if (!toldBefore) write(point);
    }
}

WritingPaper WritingSurface::paper() const {
    return {size(), radius_, ink_, window()->effectiveDevicePixelRatio(), written_};
}

void WritingSurface::write(const QEventPoint &point) {
    // The size may change only while there are no strokes, since fit() relates all of them to it.
    // No writtenChanged() is needed: written() returned size() while the canvas was empty, which
    // is the same value.
    if (controller_->isEmpty() && written_ != size()) {
        written_ = size();
        repaintAll();
    }
    // Points are stored in the coordinates of the first stroke. If fit() halves the strokes, a pen
    // at 50 is stored as 100 and appears at 50 again.
    const QPointF place = paper().fit().inverted().map(point.position());
    const InkPoint here{place.x(), place.y(), qint64(point.timestamp())};
    if (point.state() == QEventPoint::Pressed) controller_->beginStroke(here);
    if (point.state() == QEventPoint::Updated) controller_->extendStroke(here);
}

void WritingSurface::paintNewest() {
    // When stale, the next frame paints all strokes anyway, including this point.
    if (!stale_) painter_.paintNewest(controller_->strokes());
    update();
}

void WritingSurface::repaintAll() {
    stale_ = true;
    update();
}

void WritingSurface::geometryChange(const QRectF &now, const QRectF &before) {
    QQuickItem::geometryChange(now, before);
    // Moving the item also ends up here, but leaves the tiles valid.
    if (now.size() == before.size()) return;
    repaintAll();
    emit writtenChanged();
}

void WritingSurface::itemChange(ItemChange change, const ItemChangeData &data) {
    QQuickItem::itemChange(change, data);
    if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange) repaintAll();
}

namespace {
/// Displays the tiles and uploads only changed ones. A transform node, because the software
/// renderer misplaces children that are added to a plain node later.
struct Tiles : QSGTransformNode {
    struct Tile {
        QSGImageNode *node = nullptr;
        qint64 picture = 0;
    };
    QHash<QPoint, Tile> shown;
};
}  // namespace

QSGNode *WritingSurface::updatePaintNode(QSGNode *node, UpdatePaintNodeData *) {
    const WritingPaper paper = this->paper();
    // The edge of a tile in item coordinates: with a pixel ratio of 2, its 256 pixels cover 128
    // units.
    const qreal size = WritingStrokePainter::tileSize / paper.scale;
    if (std::exchange(stale_, false)) painter_.paint(paper, controller_->strokes());
    auto *tiles = node ? static_cast<Tiles *>(node) : new Tiles;
    for (auto tile = painter_.tiles().begin(); tile != painter_.tiles().end(); ++tile) {
        auto &[image, picture] = tiles->shown[tile.key()];
        // The cache key of an image changes with its content, so an equal key means that this
        // picture is already uploaded.
        if (std::exchange(picture, tile->cacheKey()) == tile->cacheKey()) continue;
        if (!image) image = window()->createImageNode();
        // Lets the node delete the previous texture when it gets a new one.
        image->setOwnsTexture(true);
        image->setTexture(window()->createTextureFromImage(*tile));
        image->setRect(tile.key().x() * size, tile.key().y() * size, size, size);
        // only after it is complete, since the software renderer reads it at once
        if (!image->parent()) tiles->appendChildNode(image);
    }
    return tiles;
}
