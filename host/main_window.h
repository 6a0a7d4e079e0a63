#pragma once
#include <QQuickWindow>

/// The window that shows an instance of the application.
class MainWindow : public QQuickWindow {
public:
    explicit MainWindow(QQuickItem *view) : view_(view) {
        view->setParentItem(contentItem());
        setTitle("Quelta");
        setMinimumSize({960, 680});
        resize(1120, 820);
    }

protected:
    void resizeEvent(QResizeEvent *event) override {
        QQuickWindow::resizeEvent(event);
        view_->setSize(size());
    }

private:
    QQuickItem *const view_;
};
