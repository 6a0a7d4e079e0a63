#pragma once
#include "core/app_engine.h"
#include <QEvent>
#include <QGuiApplication>

/// Tells whether the learner uses the keyboard just now, or points at things.
class InputModality : public QObject {
    Q_OBJECT
public:
    InputModality() { qGuiApp->installEventFilter(this); }
    bool isKeyboard() const { return isKeyboard_; }
    /// What takes the focus meanwhile lies under the pointer.
    Q_INVOKABLE bool isPressing() const { return isPressing_; }

signals:
    /// Any key, click, movement or touch: somebody is there.
    void used();

protected:
    bool eventFilter(QObject *where, QEvent *event) override {
        // only what a device sends to a window: items also get events that Qt makes by itself
        if (event->isInputEvent() && where->isWindowType()) emit used();
        switch (event->type()) {
        case QEvent::KeyPress: isKeyboard_ = true; break;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::TouchBegin: isPressing_ = true, isKeyboard_ = false; break;
        case QEvent::MouseButtonRelease:
        case QEvent::TouchEnd:
        case QEvent::TouchCancel: isPressing_ = false; break;
        default: break;
        }
        return false;
    }

private:
    bool isKeyboard_ = false, isPressing_ = false;
};

REGISTER_QML_SINGLETON(InputModality, InputModality)
