#pragma once
#include <QGuiApplication>
#include <QKeyEvent>

/// Marks the repetitions of a held key, which buttons ignore. X11 reports each as a release and a
/// press at the same time, and Qt recognizes only some of them.
class HeldKeyFilter : public QObject {
public:
    explicit HeldKeyFilter(QObject *parent) : QObject(parent) { qGuiApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override {
        const bool isPress = event->type() == QEvent::KeyPress;
        if (!receiver->isWindowType() || (!isPress && event->type() != QEvent::KeyRelease))
            return false;
        const auto &key = *static_cast<QKeyEvent *>(event);
        if (key.isAutoRepeat()) return false;
        if (!key.timestamp()) {
            // a copy from Qt's filter for screen readers, which must get the original after this
            // one
            qGuiApp->installEventFilter(this);
            return false;
        }
        const std::pair current(key.key(), key.timestamp());
        if (isPress) isHeld_ = current == released_;
        else released_ = current;
        // so does a release after that: the focus may have moved to another button meanwhile
        if (!isHeld_) return false;
        QKeyEvent repetition(key.type(), key.key(), key.modifiers(), key.nativeScanCode(),
            key.nativeVirtualKey(), key.nativeModifiers(), key.text(), true, quint16(key.count()));
        repetition.setTimestamp(key.timestamp());
        QCoreApplication::sendEvent(receiver, &repetition);
        event->setAccepted(repetition.isAccepted());
        return true;
    }

private:
    std::pair<int, quint64> released_;  // the latest key, and when
    bool isHeld_ = false;
};
