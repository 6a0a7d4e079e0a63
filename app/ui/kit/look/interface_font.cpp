#include "interface_font.h"
#include <QFile>
#include <QFontMetricsF>
#include <QGuiApplication>
#include <QQuickWindow>
#include <fontconfig/fontconfig.h>

void useInterfaceFont() {
    static const bool done = [] {
        // Given as a folder, the fonts are looked up in the system's font cache. Given one by one,
        // each start would read them all.
        const QByteArray folder =
            QFile::encodeName(QCoreApplication::applicationDirPath() + "/fonts");
        if (!FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8 *>(folder.constData())))
            qWarning("No fonts in %s", folder.constData());
        // or rare kanji may come in their Chinese form
        QFont::insertSubstitution("Pretendard JP", "Noto Sans CJK JP");

        QFont face("Pretendard JP");
        face.setPixelSize(14);
        // what is measured before its own font is known would open one of the system's fonts
        QGuiApplication::setFont(face);

        QQuickWindow::setTextRenderType(QQuickWindow::NativeTextRendering);
        if (!qEnvironmentVariableIsSet("QSG_DISTANCEFIELD_ANTIALIASING"))
            qputenv("QSG_DISTANCEFIELD_ANTIALIASING", "gray");
        return true;
    }();
    Q_UNUSED(done)
}

void openInterfaceFont() {
    QFont face = QGuiApplication::font();
    for (const auto weight : {QFont::Normal, QFont::Medium, QFont::DemiBold, QFont::Bold}) {
        face.setWeight(weight);
        QFontMetricsF(face).height();
    }
}
