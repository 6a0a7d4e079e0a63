#include "learner_folder.h"
#include <QDirIterator>

QString folderNameOf(const QString &id) {
    return id.toUtf8().toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

void deleteLearnerFolders(const QString &folder, const QString &userId) {
    QStringList found;
    for (QDirIterator folders(folder, {folderNameOf(userId)}, QDir::Dirs | QDir::NoSymLinks,
             QDirIterator::Subdirectories);
        folders.hasNext();)
        found += folders.next();
    for (const QString &path : found) QDir(path).removeRecursively();
}
