/*
 * Downloads pictures, decodes them in the background and keeps the latest used under the address
 * that was asked for, not the resolved one.
 */
#include "avatar_cache.h"
#include "core/background.h"
#include "core/picture.h"
#include "domain/text/avatar_url.h"

QImage AvatarCache::cached(const QString &address) const {
    const QImage *image = fetched_.object(address);
    return image ? *image : QImage();
}

Task<QImage> AvatarCache::fetch(QString address) {
    const QUrl url(resolveAvatarUrl(address, server_).value_or(QString()));
    try {
        const HttpResponse answer = co_await http_.send({.path = url.toEncoded()});
        const QImage image = co_await inBackground(
            [file = answer.body] { return decodeSquare(file, 512, FromElsewhere); });
        // A null image isn't kept, so that the next fetch tries again. The cache owns the copy.
        if (!image.isNull()) fetched_.insert(address, new QImage(image));
        co_return image;
    } catch (const HttpFailure &) { co_return {}; }
}
