#pragma once
#include "core/value.h"
#include <QImage>
#include <QRectF>

/// An image from the disk, scaled down for an avatar, or an error.
struct Photo {
    enum Fault { None, Unreadable, UnsupportedType, TooLarge };
    QImage image = {};
    Fault fault = None;
};
Photo readPhoto(const QString &path);

/// A square in a rotated image.
struct PhotoCut {
    VALUE(PhotoCut)
    QML_VALUE_TYPE(photoCut)
    FIELD(int, turns) = 0;  // quarter turns clockwise
    FIELD(QRectF, frame);   // in pixels of the rotated image
};
/// Crops the image and encodes it as JPEG.
QByteArray cutOut(const QImage &photo, const PhotoCut &cut);
