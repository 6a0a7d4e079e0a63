#include "font_folder.h"
#include <QFile>
#include <fontconfig/fontconfig.h>

void addFontFolder(const QString &folder) {
    const QByteArray path = QFile::encodeName(folder);
    if (!FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8 *>(path.constData())))
        qWarning("No fonts in %s", path.constData());
}
