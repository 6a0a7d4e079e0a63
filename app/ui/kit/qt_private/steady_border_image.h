#pragma once
#include <private/qquickborderimage_p.h>
#include <private/qquickimagebase_p_p.h>

/// A border image that looks alike on every screen. By itself it takes its picture for a finer one
/// where the screen is finer, and cuts it in the wrong places.
class SteadyBorderImage : public QQuickBorderImage {
    Q_OBJECT
    QML_ELEMENT
protected:
    QSGNode *updatePaintNode(QSGNode *node, UpdatePaintNodeData *data) override {
        static_cast<QQuickImageBasePrivate *>(QQuickItemPrivate::get(this))->devicePixelRatio = 1;
        return QQuickBorderImage::updatePaintNode(node, data);
    }
};
