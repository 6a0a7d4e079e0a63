#pragma once
#include <QImage>
#include <QUrl>

/// The supported image formats. Excludes formats such as SVG, which can reference local files.
inline const QByteArrayList pictureFormats{"jpeg", "png", "webp", "gif", "bmp", "tiff"};

/// The type of a file that isn't a supported image, such as "HEIC", or empty.
QString unknownFormatOf(const QByteArray &file);

/// Reads a file or a `data:` URL. Empty if that fails.
QByteArray contentsOf(const QUrl &file);

/// The maximum number of pixels. Phones take photos of 200 megapixels; larger downloads are
/// probably decompression bombs.
enum PixelLimit { FromElsewhere = 40'000'000, OfPhotos = 220'000'000 };

/// Qt's default is too low for large photos, which some formats decode completely before scaling.
void raiseImageAllocationLimit();

/// Decodes an image, applies its EXIF orientation and scales down very large photos. Returns a null
/// image if the file is invalid or too large.
QImage decodePicture(const QByteArray &file, PixelLimit limit = OfPhotos);

/// Decodes an image and scales it down so that no side is longer than `side`.
QImage decodeWithin(const QByteArray &file, int side);

/// Decodes an image, crops its centre to a square and scales that down to `side`.
QImage decodeSquare(const QByteArray &file, int side, PixelLimit limit = OfPhotos);
