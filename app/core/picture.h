#pragma once
#include <QImage>
#include <QUrl>

/// The kinds of pictures that are read. Others, as SVG, could have the program open files that they
/// name.
inline const QByteArrayList pictureFormats{"jpeg", "png", "webp", "gif", "bmp", "tiff"};

/// What a picture's file holds. A small picture may be its own address. Nothing when it can't be
/// read.
QByteArray contentsOf(const QUrl &file);

/// How many pixels a file may hold. Phones take photos of 200 megapixels; whoever sends such a
/// picture from elsewhere only wants to fill the memory.
enum PixelLimit { FromElsewhere = 40'000'000, OfPhotos = 220'000'000 };

/// Qt's own limit is lower, and some formats are unpacked whole before they are made smaller.
void raiseImageAllocationLimit();

/// Decodes a picture and turns it as its camera was held. A very large photo is made smaller. Gives
/// a null image for what is no picture, broken or too large.
QImage decodePicture(const QByteArray &file, PixelLimit limit = OfPhotos);

/// The whole picture, made smaller if a side is longer than this.
QImage decodeWithin(const QByteArray &file, int side);

/// The middle of a picture, cut to a square that has at most this side.
QImage decodeSquare(const QByteArray &file, int side, PixelLimit limit = OfPhotos);
