#pragma once
#include <private/qquickborderimage_p.h>
#include <private/qquickimagebase_p_p.h>

/// A border image that ignores the device pixel ratio. Otherwise Qt expects a larger image on
/// high-DPI screens, and cuts its borders in the wrong places.
class SteadyBorderImage : public QQuickBorderImage {
    Q_OBJECT
    QML_ELEMENT
protected:
    QSGNode *updatePaintNode(QSGNode *node, UpdatePaintNodeData *data) override {
        static_cast<QQuickImageBasePrivate *>(QQuickItemPrivate::get(this))->devicePixelRatio = 1;
        return QQuickBorderImage::updatePaintNode(node, data);
    }
};
