#pragma once
#include <QGuiApplication>

/// Has a view that stands still forget how quickly the wheel was turned before: the next notch would jump a page.
class CalmWheel : public QObject {
public:
    CalmWheel() { qGuiApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *where, QEvent *event) override;
};
