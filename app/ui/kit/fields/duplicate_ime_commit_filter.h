#pragma once
#include <QGuiApplication>
#include <QInputMethodEvent>

/// Drops duplicate commits of an input method. When a click ends a composition, some of them commit
/// its text again, into the field that has the focus by then.
class DuplicateImeCommitFilter : public QObject {
public:
    DuplicateImeCommitFilter() { qGuiApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() != QEvent::InputMethod) return false;
        const auto *input = static_cast<QInputMethodEvent *>(event);
        const QString &done = input->commitString();
        const bool echo = !done.isEmpty() && done == finished_ && composing_.isEmpty();
        if (!done.isEmpty()) finished_ = done == composing_ ? done : QString();
        composing_ = input->preeditString();
        if (!composing_.isEmpty()) finished_.clear();
        return echo;
    }

private:
    QString composing_, finished_;  // the current and the last completed composition
};
