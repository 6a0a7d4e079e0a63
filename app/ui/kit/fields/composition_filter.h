#pragma once
#include <QGuiApplication>
#include <QInputMethodEvent>

/// Completes what an input method is composing before anything else is pressed, so that buttons,
/// shortcuts and questions about unsaved changes find the text that the learner sees.
///
/// Some input methods then commit the text again, into the field that has the focus by then: drops
/// these duplicates.
class CompositionFilter : public QObject {
public:
    CompositionFilter() { qGuiApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override {
        if (event->type() == QEvent::InputMethod)
            return isDuplicate(*static_cast<QInputMethodEvent *>(event));
        if (!composing_.isEmpty() && receiver->isWindowType() && interrupts(*event)) complete();
        return false;
    }

private:
    /// Some input methods ignore `commit`. Resetting them loses the text or commits it again.
    void complete() {
        QInputMethod &method = *QGuiApplication::inputMethod();
        method.commit();
        if (composing_.isEmpty()) return;
        QInputMethodEvent event;
        event.setCommitString(composing_);
        if (QObject *field = QGuiApplication::focusObject())
            QCoreApplication::sendEvent(field, &event);
        method.reset();
    }
    /// Keys that belong to the composition don't get here. Fields decide what Enter does.
    static bool interrupts(const QEvent &event) {
        switch (event.type()) {
        case QEvent::MouseButtonPress:
        case QEvent::TouchBegin:
        case QEvent::Close: return true;
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress: break;
        default: return false;
        }
        const auto &press = static_cast<const QKeyEvent &>(event);
        const int key = press.key();
        const bool isModifier =
            (key >= Qt::Key_Shift && key <= Qt::Key_ScrollLock) || key == Qt::Key_AltGr;
        const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
        return !isModifier && !(isEnter && !(press.modifiers() & Qt::ControlModifier));
    }
    bool isDuplicate(const QInputMethodEvent &input) {
        const QString &done = input.commitString();
        const bool echo = !done.isEmpty() && done == finished_ && composing_.isEmpty();
        if (!done.isEmpty()) finished_ = done == composing_ ? done : QString();
        composing_ = input.preeditString();
        if (!composing_.isEmpty()) finished_.clear();
        return echo;
    }

    QString composing_, finished_;  // the current and the last completed composition
};
