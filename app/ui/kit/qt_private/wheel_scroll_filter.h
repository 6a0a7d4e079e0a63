#pragma once
#include <QGuiApplication>

/// Each notch of the wheel moves a view by three lines, as everywhere else. Qt 6.4 would throw it
/// further with every notch.
class WheelScrollFilter : public QObject {
public:
    WheelScrollFilter() { qGuiApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *where, QEvent *event) override;
};
