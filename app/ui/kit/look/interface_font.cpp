#include "interface_font.h"
#include "native/font_folder.h"
#include <QFontMetricsF>
#include <QGuiApplication>
#include <QQuickWindow>

void useInterfaceFont() {
    static const bool done = [] {
        addFontFolder(QCoreApplication::applicationDirPath() + "/fonts");
        // otherwise rare kanji may use Chinese glyphs
        QFont::insertSubstitution("Quelta Gothic", "Noto Sans CJK JP");
        // the numbers in pictures of strokes
        QFont::insertSubstitution("Pretendard JP", "Quelta Gothic");

        QFont face("Quelta Gothic");
        face.setPixelSize(14);
        // the default font, so that Qt doesn't load one of the system's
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
