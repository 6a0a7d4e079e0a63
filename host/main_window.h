#pragma once
#include "native/free_memory.h"
#include "window_place.h"
#include <QBasicTimer>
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
        stayOnScreen();
        connect(this, &QWindow::screenChanged, this, &MainWindow::stayOnScreen);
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
    bool event(QEvent *event) override {
        if (event->isInputEvent()) untouched_.start(60'000, this);
        return QQuickWindow::event(event);
    }
    /// Qt keeps what it has drawn with for the next picture, and as much as the longest text ever
    /// took. While nobody touches the window, it goes.
    void timerEvent(QTimerEvent *event) override {
        if (event->timerId() != untouched_.timerId()) return QQuickWindow::timerEvent(event);
        untouched_.stop();
        releaseResources();
        trimHeap();
    }
    void resizeEvent(QResizeEvent *event) override {
        QQuickWindow::resizeEvent(event);
        view_->setSize(size());
    }

private:
    /// A small screen, or one with large letters, shows the lowest buttons too.
    void stayOnScreen() {
        setMinimumSize({0, 0});
        setMinimumSize(WindowPlace::fitting({960, 680}, *this));
    }
    static QIcon sign() {
        QPixmap picture(128, 128);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        QSvgRenderer(QString(":/images/quelta_icon.svg")).render(&painter);
        return picture;
    }

    QQuickItem *const view_;
    QBasicTimer untouched_;
};
