#include "qml_cache.h"
#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QLibrary>
#include <QStandardPaths>

QByteArray buildFingerprint() {
    QCryptographicHash build(QCryptographicHash::Sha1);
    const QDir program(QCoreApplication::applicationDirPath());
    for (const QFileInfo &file : program.entryInfoList(QDir::Files, QDir::Name))
        if (QLibrary::isLibrary(file.fileName()))
            build.addData(file.fileName().toUtf8() + QByteArray::number(file.size()) + ' ' +
                QByteArray::number(file.lastModified().toMSecsSinceEpoch()));
    return build.result().toHex();
}

void clearStaleQmlCache(const QByteArray &build) {
    QDir pages(QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/qmlcache");
    QFile made(pages.filePath("build"));
    if (made.open(QFile::ReadOnly) && made.readAll() == build) return;
    made.close();
    pages.removeRecursively();
    pages.mkpath(".");
    if (made.open(QFile::WriteOnly)) made.write(build);
}
