#include "interface_font.h"
#include <QFile>
#include <QFont>
#include <QQuickWindow>
#include <fontconfig/fontconfig.h>

void useInterfaceFont() {
    static const bool done = [] {
        // Given as a folder, the fonts are looked up in the system's font cache. Given one by one, each start would read them all.
        const QByteArray folder = QFile::encodeName(QCoreApplication::applicationDirPath() + "/fonts");
        if (!FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8 *>(folder.constData()))) qWarning("No fonts in %s", folder.constData());
        QFont::insertSubstitution("Pretendard JP", "Noto Sans CJK JP");  // or rare kanji may come in their Chinese form

        QQuickWindow::setTextRenderType(QQuickWindow::NativeTextRendering);
        if (!qEnvironmentVariableIsSet("QSG_DISTANCEFIELD_ANTIALIASING")) qputenv("QSG_DISTANCEFIELD_ANTIALIASING", "gray");
        return true;
    }();
    Q_UNUSED(done)
}
