#include "photo_tile.h"
#include "core/picture.h"

void PhotoTile::setSource(const QUrl &source) {
    if (source == source_) return;
    source_ = source;
    read(reads_.start()).detach();
}

Task<> PhotoTile::read(Run) {
    const QImage image =
        co_await inBackground([source = source_] { return decodeSquare(contentsOf(source), 192); });
    missing_ = image.isNull();
    show(image);
}
