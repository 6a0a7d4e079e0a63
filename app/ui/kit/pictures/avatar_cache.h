#pragma once
#include "core/http/http.h"
#include <QCache>
#include <QImage>

/// Downloads and caches the avatars of learners.
class AvatarCache : public QObject {
public:
    AvatarCache(HttpClient &http, const QByteArray &server) : http_(http), server_(server) {}

    /// The cached image, cropped to a square, or a null image.
    QImage cached(const QString &address) const;
    /// Downloads an image. Returns a null image on failure.
    Task<QImage> fetch(QString address);

private:
    HttpClient &http_;
    const QString server_;
    QCache<QString, QImage> fetched_{8};
};
