#pragma once
#include "photo_crop.h"
#include <QPainter>
#include <QQuickPaintedItem>

/// Displays the image without rotation.
class PhotoView : public QQuickPaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(PhotoCrop *of MEMBER of_ FINAL REQUIRED)
public:
    void paint(QPainter *painter) override {
        const QSize pixels = painter->deviceTransform().mapRect(boundingRect()).size().toSize();
        painter->drawImage(boundingRect(),
            of_->photo().scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    }

private:
    PhotoCrop *of_ = nullptr;
};
