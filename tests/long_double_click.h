#pragma once
#include <QGuiApplication>
#include <QStyleHints>

/// While it exists, two presses count as a double click even on slow machines.
struct LongDoubleClick {
    LongDoubleClick() { set(5000); }
    ~LongDoubleClick() { set(usual); }
    static void set(int interval) {
        QGuiApplication::styleHints()->setMouseDoubleClickInterval(interval);
    }
    const int usual = QGuiApplication::styleHints()->mouseDoubleClickInterval();
};
