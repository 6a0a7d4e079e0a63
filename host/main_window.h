#pragma once
#include "window_place.h"
#include <QIcon>
#include <QPainter>
#include <QQuickWindow>
#include <QSvgRenderer>

/// The window that shows an instance of the application.
class MainWindow : public QQuickWindow {
public:
    explicit MainWindow(QQuickItem *view) : view_(view) {
        view->setParentItem(contentItem());
        setTitle("Quelta");
        setIcon(sign());
        setMinimumSize({960, 680});
        resize(WindowPlace::fitting({1120, 820}, *this));
    }
    /// A closed window comes back too, if the program still has something to finish.
    void comeForward() {
        setVisible(true);
        setWindowStates(windowStates() & ~Qt::WindowMinimized);
        raise();
        requestActivate();
    }

protected:
    void resizeEvent(QResizeEvent *event) override {
        QQuickWindow::resizeEvent(event);
        view_->setSize(size());
    }

private:
    static QIcon sign() {
        QPixmap picture(128, 128);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        QSvgRenderer(QString(":/images/quelta_icon.svg")).render(&painter);
        return picture;
    }

    QQuickItem *const view_;
};
