#pragma once
#include <QGuiApplication>

/// Scrolls three lines per wheel notch. Qt 6.4 would accelerate with each notch.
class WheelScrollFilter : public QObject {
public:
    WheelScrollFilter() { qGuiApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *where, QEvent *event) override;
};
