#pragma once
#include "core/app_engine.h"
#include <QEvent>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QStyleHints>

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
    /// Whether the latest press came so soon after the one before that nobody can have read in
    /// between what that has changed.
    bool isHasty() const { return isHasty_; }

signals:
    /// Any input by keyboard, mouse or touch, which means that somebody is present.
    void used();

protected:
    bool eventFilter(QObject *where, QEvent *event) override {
        // only real input events of a window: items also get synthetic ones
        if (event->isInputEvent() && where->isWindowType()) emit used();
        if (event->type() == QEvent::MouseButtonPress && where->isWindowType())
            followPress(static_cast<QMouseEvent *>(event)->timestamp());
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
    void followPress(quint64 time) {
        const auto interval = QGuiApplication::styleHints()->mouseDoubleClickInterval() / 2;
        isHasty_ = time - std::exchange(latest_, time) <= quint64(interval);
    }
    bool isKeyboard_ = false, isPressing_ = false, isResting_ = false, isHasty_ = false;
    quint64 latest_ = 0;  // time of the latest press
};

REGISTER_QML_SINGLETON(InputModality, InputModality)
