#pragma once
#include "native/free_memory.h"
#include "window_geometry.h"
#include <QBasicTimer>
#include <QIcon>
#include <QPainter>
#include <QQuickWindow>
#include <QScreen>
#include <QSvgRenderer>

/// The main window.
class MainWindow : public QQuickWindow {
public:
    explicit MainWindow(QQuickItem *view) : view_(view) {
        view->setParentItem(contentItem());
        setTitle("Quelta");
        setIcon(windowIcon());
        followScreen();
        connect(
            this, &QWindow::screenChanged, this, &MainWindow::followScreen, Qt::QueuedConnection);
        resize(WindowGeometryKeeper::fitting({1120, 820}, *this));
    }

protected:
    bool event(QEvent *event) override {
        if (event->isInputEvent()) idleTimer_.start(60'000, this);
        return QQuickWindow::event(event);
    }
    /// Releases Qt's render resources after a minute without input. They are sized for the largest
    /// content so far.
    void timerEvent(QTimerEvent *event) override {
        if (event->timerId() != idleTimer_.timerId()) return QQuickWindow::timerEvent(event);
        idleTimer_.stop();
        releaseResources();
        trimHeap();
    }
    void resizeEvent(QResizeEvent *event) override {
        QQuickWindow::resizeEvent(event);
        view_->setSize(size());
    }

private:
    void followScreen() {
        disconnect(screenChange_);
        screenChange_ = connect(screen(), &QScreen::availableGeometryChanged, this,
            &MainWindow::fitToScreen, Qt::QueuedConnection);
        fitToScreen();
    }
    /// Keeps the buttons at the bottom within reach.
    void fitToScreen() {
        setMinimumSize({0, 0});
        setMinimumSize(WindowGeometryKeeper::fitting({960, 680}, *this));
        if (isVisible() && windowStates() == Qt::WindowNoState) WindowGeometryKeeper::fit(*this);
        // Qt doesn't report the new size when the text size of the desktop changes its scale
        QResizeEvent scaled(size(), size());
        QCoreApplication::sendEvent(this, &scaled);
        emit widthChanged(width());
        emit heightChanged(height());
    }
    static QIcon windowIcon() {
        QPixmap picture(128, 128);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        QSvgRenderer(QString(":/images/quelta_icon.svg")).render(&painter);
        return picture;
    }

    QQuickItem *const view_;
    QBasicTimer idleTimer_;
    QMetaObject::Connection screenChange_;
};
