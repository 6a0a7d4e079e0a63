#include "photo_tile.h"
#include "core/picture.h"

/// A small picture may be its own address.
static QByteArray fileAt(const QUrl &source) {
    return source.scheme() == "data"
        ? QByteArray::fromBase64(source.path().section(',', 1).toLatin1())
        : contentsOf(source);
}

void PhotoTile::setSource(const QUrl &source) {
    if (source == source_) return;
    source_ = source;
    read(reads_.start()).start();
}

Task<> PhotoTile::read(Run) {
    const QImage image =
        co_await inBackground([source = source_] { return decodeSquare(fileAt(source), 192); });
    missing_ = image.isNull();
    show(image);
}
