#include "picture.h"
#include <QBuffer>
#include <QFile>
#include <QImageReader>

constexpr int largestFile = 50 << 20, longestSide = 16384, mostPixels = 40'000'000;

QByteArray contentsOf(const QUrl &file) {
    QFile device(file.toLocalFile());
    return device.open(QIODevice::ReadOnly) ? device.read(largestFile + 1) : QByteArray();
}

/// The size is known before anything is decoded, and `shrunk` may make it smaller.
static QImage decode(const QByteArray &file, const std::function<QSize(QSize)> &shrunk) {
    if (file.size() > largestFile) return {};
    QBuffer device;
    device.setData(file);
    QImageReader reader(&device);
    if (!pictureFormats.contains(reader.format())) return {};
    reader.setAutoTransform(true);
    const QSize size = reader.size();
    if (size.isEmpty() || std::max(size.width(), size.height()) > longestSide ||
        size.width() > mostPixels / size.height())
        return {};
    reader.setScaledSize(shrunk(size));
    QImageReader::setAllocationLimit(mostPixels * 8LL >> 20);  // Qt's own limit is lower
    return reader.read();
}

QImage decodePicture(const QByteArray &file) {
    return decode(file, [](QSize) { return QSize(); });
}

QImage decodeWithin(const QByteArray &file, int side) {
    return decode(file, [=](QSize size) {
        return std::max(size.width(), size.height()) > side
            ? size.scaled(side, side, Qt::KeepAspectRatio).expandedTo({1, 1})
            : QSize();
    });
}

QImage decodeSquare(const QByteArray &file, int side) {
    const QImage image = decode(file, [&](QSize size) {
        side = std::min({size.width(), size.height(), side});
        return size.scaled(side, side, Qt::KeepAspectRatioByExpanding);
    });
    QRect middle(0, 0, side, side);
    middle.moveCenter(image.rect().center());
    return image.copy(middle);
}
