#include "picture.h"
#include <QBuffer>
#include <QFile>
#include <QImageReader>
#include <QMimeDatabase>

constexpr int largestFile = 50 << 20, longestSide = 32767, mostKept = 40'000'000;

QString unknownFormatOf(const QByteArray &file) {
    const QMimeType type = QMimeDatabase().mimeTypeForData(file);
    const bool isKnown = pictureFormats.contains(type.name().section('/', 1).toLatin1());
    return isKnown ? QString() : type.preferredSuffix().toUpper();
}

QByteArray contentsOf(const QUrl &file) {
    if (file.scheme() == "data")
        return QByteArray::fromBase64(file.path().section(',', 1).toLatin1());
    QFile device(file.toLocalFile());
    if (!device.open(QIODevice::ReadOnly)) return {};
    QByteArray contents = device.read(largestFile + 1);
    contents.squeeze();  // allocated for the largest allowed file
    return contents;
}

void raiseImageAllocationLimit() { QImageReader::setAllocationLimit(OfPhotos * 4LL >> 20); }

static qint64 pixelsOf(QSize size) { return qint64(size.width()) * size.height(); }

/// Checks the size before decoding. `shrunk` returns the size to decode to.
static QImage decode(
    const QByteArray &file, PixelLimit limit, const std::function<QSize(QSize)> &shrunk) {
    if (file.size() > largestFile) return {};
    QBuffer device;
    device.setData(file);
    QImageReader reader(&device);
    if (!pictureFormats.contains(reader.format())) return {};
    reader.setAutoTransform(true);
    const QSize size = reader.size();
    if (size.isEmpty() || std::max(size.width(), size.height()) > longestSide ||
        pixelsOf(size) > limit)
        return {};
    reader.setScaledSize(shrunk(size));
    raiseImageAllocationLimit();
    return reader.read();
}

QImage decodePicture(const QByteArray &file, PixelLimit limit) {
    return decode(file, limit, [](QSize size) {
        return pixelsOf(size) > mostKept
            ? size * std::sqrt(double(mostKept) / double(pixelsOf(size)))
            : QSize();
    });
}

QImage decodeWithin(const QByteArray &file, int side) {
    return decode(file, OfPhotos, [=](QSize size) {
        return std::max(size.width(), size.height()) > side
            ? size.scaled(side, side, Qt::KeepAspectRatio).expandedTo({1, 1})
            : QSize();
    });
}

QImage decodeSquare(const QByteArray &file, int side, PixelLimit limit) {
    const QImage image = decode(file, limit, [&](QSize size) {
        side = std::min({size.width(), size.height(), side});
        return size.scaled(side, side, Qt::KeepAspectRatioByExpanding);
    });
    QRect middle(0, 0, side, side);
    middle.moveCenter(image.rect().center());
    return image.copy(middle);
}
