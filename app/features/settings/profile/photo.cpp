#include "photo.h"
#include "core/picture.h"
#include <QBuffer>
#include <QImageReader>
#include <QPainter>

/// Maximum number of pixels, which is enough for a sharp avatar and small enough for the server.
constexpr double enough = 4e6;

/// Replaces transparency by white, since JPEG doesn't support it.
static QImage opaque(const QImage &image) {
    QImage paper(image.size(), QImage::Format_RGB32);
    paper.fill(Qt::white);
    QPainter(&paper).drawImage(0, 0, image);
    return paper;
}

Photo readPhoto(const QString &path) {
    QImageReader reader(path);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    const QByteArray format = reader.canRead() ? reader.format() : QByteArray();
    if (reader.error() == QImageReader::FileNotFoundError ||
        reader.error() == QImageReader::DeviceError)
        return {.fault = Photo::Unreadable};
    if (format != "jpeg" && format != "png" && format != "webp")
        return {.fault = Photo::UnsupportedType};

    const QSize size = reader.size();
    const double pixels = double(size.width()) * size.height();
    if (pixels > enough)
        reader.setScaledSize(
            (QSizeF(size) * std::sqrt(enough / pixels)).toSize().expandedTo({1, 1}));
    raiseImageAllocationLimit();
    const QImage image = reader.read();
    if (image.isNull()) return {.fault = pixels > 30e6 ? Photo::TooLarge : Photo::UnsupportedType};
    return {opaque(image)};
}

QByteArray cutOut(const QImage &photo, const PhotoCut &cut) {
    const QImage square =
        photo.transformed(QTransform().rotate(90 * cut.turns)).copy(cut.frame.toRect());
    QByteArray file;
    QBuffer buffer(&file);
    square.save(&buffer, "JPEG", 85);
    return file;
}
