#include "avatar_picture.h"
#include "core/app_engine.h"
#include <QPainter>
#include <QQuickWindow>
#include <QTextBoundaryFinder>

void AvatarPicture::setAddress(const QString &address) {
    if (address == address_) return;
    address_ = address;
    const Run run = fetches_.start();
    const auto *pictures = AppEngine::of(this).provided<LearnerPictures>();
    show(pictures->atHand(address));
    if (!there() && !address.isEmpty()) fetch(run).start();
}

Task<> AvatarPicture::fetch(Run) {
    auto *pictures = AppEngine::of(this).provided<LearnerPictures>();
    show(co_await pictures->fetch(address_));
    if (there()) emit arrived();
}

void AvatarPicture::show(const QImage &image) {
    image_ = image;
    update();
    emit changed();
}

void AvatarPicture::paint(QPainter *painter) {
    if (!there()) return;
    const qreal scale = window()->effectiveDevicePixelRatio();
    QBrush picture(image_.scaled((size() * scale).toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    picture.setTransform(QTransform::fromScale(1 / scale, 1 / scale));
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(picture);
    painter->drawEllipse(boundingRect());
}

QString AvatarPicture::initialOf(const QString &name) {
    return name.left(QTextBoundaryFinder(QTextBoundaryFinder::Grapheme, name).toNextBoundary()).toUpper();
}
