#pragma once
#include <QGuiApplication>
#include <QInputMethodEvent>

/// Keeps a word from being written twice. A click ends the word that is being composed, and some
/// input methods then deliver it once more, to whatever has the focus by now: the last syllable of
/// a Korean name would stand in the next field too.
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
    QString composing_, finished_;  // the word in the making, and the last one that was composed
};
