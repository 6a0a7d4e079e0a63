#pragma once
#include "core/http/http.h"
#include <QCache>
#include <QImage>

/// The pictures that learners gave themselves. Each is fetched once and then at hand for a while.
class AvatarCache : public QObject {
public:
    AvatarCache(HttpClient &http, const QByteArray &server) : http_(http), server_(server) {}

    /// The picture, cut to a square, if it is at hand.
    QImage cached(const QString &address) const;
    /// Fetches the picture. The answer is empty when it can't be had or read.
    Task<QImage> fetch(QString address);

private:
    HttpClient &http_;
    const QString server_;
    QCache<QString, QImage> fetched_{8};
};
