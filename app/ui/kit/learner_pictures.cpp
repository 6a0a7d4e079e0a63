#include "learner_pictures.h"
#include "core/background.h"
#include "domain/text/avatar_url.h"
#include <QBuffer>
#include <QImageReader>

/// Cuts a square out of the middle, as large as any screen shows it. Nothing when this is no picture, or one that fills the memory.
static QImage square(QByteArray file) {
    QBuffer buffer(&file);
    QImageReader reader(&buffer);
    const QSize size = reader.size();
    if (size.isEmpty() || size.width() * double(size.height()) > 50e6) return {};
    const int side = std::min({size.width(), size.height(), 512});
    reader.setScaledSize(size.scaled(side, side, Qt::KeepAspectRatioByExpanding));
    reader.setAutoTransform(true);
    const QImage image = reader.read();
    QRect middle(0, 0, side, side);
    middle.moveCenter(image.rect().center());
    return image.copy(middle);
}

QImage LearnerPictures::atHand(const QString &address) const {
    const QImage *image = fetched_.object(address);
    return image ? *image : QImage();
}

Task<QImage> LearnerPictures::fetch(QString address) {
    const QUrl url(resolveAvatarUrl(address, server_).value_or(QString()));
    try {
        const HttpAnswer answer = co_await http_.send({.path = url.toEncoded()});
        const QImage image = co_await inBackground([file = answer.body] { return square(file); });
        if (!image.isNull()) fetched_.insert(address, new QImage(image));
        co_return image;
    } catch (const HttpFailure &) {
        co_return {};
    }
}
