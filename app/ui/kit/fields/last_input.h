#pragma once
#include "core/app_engine.h"
#include <QEvent>
#include <QGuiApplication>

/// Tells whether the learner uses the keyboard just now, or points at things.
class LastInput : public QObject {
public:
    LastInput() { qGuiApp->installEventFilter(this); }
    bool isKeyboard() const { return isKeyboard_; }

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() == QEvent::KeyPress) isKeyboard_ = true;
        if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::TouchBegin) isKeyboard_ = false;
        return false;
    }

private:
    bool isKeyboard_ = false;
};
