#pragma once
#include "core/app_engine.h"
#include <QEvent>
#include <QGuiApplication>

/// Tracks whether the learner uses the keyboard or a pointing device.
class InputModality : public QObject {
    Q_OBJECT
public:
    InputModality() { qGuiApp->installEventFilter(this); }
    bool isKeyboard() const { return isKeyboard_; }
    /// Whether a button or finger is down. An item that gets the focus meanwhile was clicked.
    Q_INVOKABLE bool isPressing() const { return isPressing_; }
    /// Whether the pointer hasn't moved since something was pressed. Then what it hovers over has
    /// come to it.
    Q_INVOKABLE bool isResting() const { return isResting_; }

signals:
    /// Any input by keyboard, mouse or touch, which means that somebody is present.
    void used();

protected:
    bool eventFilter(QObject *where, QEvent *event) override {
        // only real input events of a window: items also get synthetic ones
        if (event->isInputEvent() && where->isWindowType()) emit used();
        switch (event->type()) {
        case QEvent::KeyPress: isKeyboard_ = isResting_ = true; break;
        case QEvent::MouseMove: isResting_ = false; break;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::TouchBegin: isPressing_ = isResting_ = true, isKeyboard_ = false; break;
        case QEvent::MouseButtonRelease:
        case QEvent::TouchEnd:
        case QEvent::TouchCancel: isPressing_ = false; break;
        default: break;
        }
        return false;
    }

private:
    bool isKeyboard_ = false, isPressing_ = false, isResting_ = false;
};

REGISTER_QML_SINGLETON(InputModality, InputModality)
