#include "app.h"
#include <QGuiApplication>
#include <QQuickWindow>

int main(int argc, char *argv[]) {
    QGuiApplication application(argc, argv);
    App app;
    QQuickWindow window;
    PageStackView view;
    view.setParentItem(window.contentItem());
    view.setStack(app.router.root());
    QObject::connect(&window, &QWindow::widthChanged, &view, [&] { view.setSize(window.size()); });
    QObject::connect(&window, &QWindow::heightChanged, &view, [&] { view.setSize(window.size()); });
    window.setTitle("Quelta");
    window.setMinimumSize({960, 680});
    window.resize(1120, 820);
    window.show();
    return application.exec();
}
