// Reference for the start of Quelta: a window with one button of Qt Quick Controls.
#include "first_frame.h"
#include <QGuiApplication>
#include <QQmlApplicationEngine>

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    QQmlApplicationEngine engine;
    engine.loadData(
        "import QtQuick\nimport QtQuick.Controls\nApplicationWindow { width: 1120; height: 820; "
        "visible: true; Button { text: \"Sign in\"; anchors.centerIn: parent } }");
    reportFirstFrame(
        *qobject_cast<QQuickWindow *>(engine.rootObjects().first()), [] { return true; });
    return program.exec();
}
