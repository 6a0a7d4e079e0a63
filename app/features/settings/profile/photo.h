#pragma once
#include "core/value.h"
#include <QImage>
#include <QRectF>

/// A picture from the learner's disk, or why it can't be shown. Never larger than an avatar needs.
struct Photo {
    enum Fault { None, Unreadable, UnsupportedType, TooLarge };
    QImage image = {};
    Fault fault = None;
};
Photo readPhoto(const QString &path);

/// What is cut out of a photo: a square of the turned picture.
struct PhotoCut {
    VALUE(PhotoCut)
    QML_VALUE_TYPE(photoCut)
    FIELD(int, turns) = 0;  // quarters of a full turn, clockwise
    FIELD(QRectF, frame);   // in the turned picture's pixels
};
/// The square as a JPEG file.
QByteArray cutOut(const QImage &photo, const PhotoCut &cut);
