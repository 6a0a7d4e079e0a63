#include "clipboard.h"
#include "picture.h"
#include <QMimeData>

QByteArray copiedPicture(const QMimeData &copied) {
    for (const QString &format : copied.formats())
        if (pictureFormats.contains(format.section("image/", 1).toLatin1()))
            return copied.data(format);
    return {};
}

QList<QUrl> copiedFiles(const QMimeData &copied) {
    const QList<QUrl> files = copied.urls();
    return std::ranges::all_of(files, &QUrl::isLocalFile) ? files : QList<QUrl>();
}
