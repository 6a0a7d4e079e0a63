#include "licences.h"
#include <QFile>

QString Licences::textOf(const QString &folder) const {
    QFile file(":/" + folder + "/LICENSE.txt");
    return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}
