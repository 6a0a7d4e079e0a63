/*
 * Paints an image as the brush of a rounded rectangle, which cuts its corners smoothly.
 */
#include "round_picture.h"
#include <QPainter>
#include <QQuickWindow>

void RoundPicture::show(const QImage &image) {
    image_ = image;
    update();
    emit changed();
}

void RoundPicture::paint(QPainter *painter) {
    if (!there()) return;
    const qreal scale = window()->effectiveDevicePixelRatio();
    // Scaled to device pixels to stay sharp: at a ratio of 2, an item 40 wide gets 80 pixels,
    // which the transform halves again.
    QBrush picture(
        image_.scaled((size() * scale).toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    picture.setTransform(QTransform::fromScale(1 / scale, 1 / scale));
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(picture);
    painter->drawRoundedRect(boundingRect(), radius_, radius_);
}
