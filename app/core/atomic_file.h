#pragma once
#include <QSaveFile>

/// Writes the whole file, or leaves the old one as it was. By itself `QSaveFile` puts a piece in
/// its place when the disk is full.
inline bool writeAtomically(const QString &path, const QByteArray &content) {
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() &&
        file.flush() && file.commit();
}
