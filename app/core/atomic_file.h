#pragma once
#include <QSaveFile>

/// Writes the file completely or leaves the old one unchanged. `QSaveFile` alone commits a
/// truncated file when the disk is full.
inline bool writeAtomically(const QString &path, const QByteArray &content) {
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() &&
        file.flush() && file.commit();
}
