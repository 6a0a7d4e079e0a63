#pragma once
#include <QImage>
#include <QUrl>

/// What a picture's file holds. Nothing when it can't be read.
QByteArray contentsOf(const QUrl &file);

/// Decodes a picture and turns it as its camera was held. Gives a null image for what is no picture, broken or too large.
QImage decodePicture(const QByteArray &file);

/// The middle of a picture, cut to a square that has at most this side.
QImage decodeSquare(const QByteArray &file, int side);
