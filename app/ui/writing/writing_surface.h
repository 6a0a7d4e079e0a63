/*
 * Connects a controller that holds the strokes with a painter that turns them into tiles. The item
 * itself keeps the look, the canvas size at the first stroke and whether the tiles are out of
 * date. Mouse and touch input both end in write(), and the tiles reach the screen in
 * updatePaintNode().
 */
#pragma once
#include "writing_canvas_controller.h"
#include "writing_stroke_painter.h"
#include <QQuickItem>

/// Canvas for handwriting with pen, finger or mouse.
class WritingSurface : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(WritingCanvasController *controller MEMBER controller_ REQUIRED FINAL)
    Q_PROPERTY(QColor ink MEMBER ink_ NOTIFY looksChanged FINAL)
    Q_PROPERTY(qreal radius MEMBER radius_ NOTIFY looksChanged FINAL)
    Q_PROPERTY(QSizeF written READ written NOTIFY writtenChanged FINAL)
public:
    WritingSurface();
    /// The canvas size at the first stroke. Guides below the strokes must scale with them.
    QSizeF written() const {
        // QML may read this before the controller is set, hence the check for null.
        return !controller_ || controller_->isEmpty() || written_.isEmpty() ? size() : written_;
    }

signals:
    void looksChanged();
    void writtenChanged();

protected:
    void componentComplete() override;
    // The base class would ignore the press, and the item would then receive no moves.
    void mousePressEvent(QMouseEvent *event) override { write(event->point(0)); }
    void mouseMoveEvent(QMouseEvent *event) override { write(event->point(0)); }
    void mouseReleaseEvent(QMouseEvent *) override {}
    void touchEvent(QTouchEvent *event) override;
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    QSGNode *updatePaintNode(QSGNode *node, UpdatePaintNodeData *) override;

private:
    WritingPaper paper() const;
    void write(const QEventPoint &point);
    void paintNewest();
    void repaintAll();

    WritingCanvasController *controller_ = nullptr;
    QColor ink_;
    qreal radius_ = 0;
    // Changed by write() only while there are no strokes.
    QSizeF written_;
    WritingStrokePainter painter_;
    bool stale_ = true;  // the next frame repaints everything
};
