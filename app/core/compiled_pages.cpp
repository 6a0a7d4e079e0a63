#include "compiled_pages.h"
#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QStandardPaths>

QByteArray thisBuild() {
    QCryptographicHash build(QCryptographicHash::Sha1);
    for (const QFileInfo &library : QDir(QCoreApplication::applicationDirPath())
             .entryInfoList({"*.so"}, QDir::Files, QDir::Name))
        build.addData(library.fileName().toUtf8() + QByteArray::number(library.size()) + ' ' +
            QByteArray::number(library.lastModified().toMSecsSinceEpoch()));
    return build.result().toHex();
}

void forgetPagesOfOtherBuilds(const QByteArray &build) {
    QDir pages(QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/qmlcache");
    QFile made(pages.filePath("build"));
    if (made.open(QFile::ReadOnly) && made.readAll() == build) return;
    made.close();
    pages.removeRecursively();
    pages.mkpath(".");
    if (made.open(QFile::WriteOnly)) made.write(build);
}
