#pragma once
#include "core/leave_guard.h"
#include "core/router.h"

/// Asks before its page is left, whatever closes it: the way back, its own tab, the window, a
/// sign-out. What it says by itself fits unsaved changes. Whoever asks again before the learner has
/// answered waits for the same answer.
class LeaveConfirmation : public LeaveGuard {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER title_ FINAL)
    Q_PROPERTY(QString message MEMBER message_ FINAL)
    Q_PROPERTY(QString confirmLabel MEMBER confirmLabel_ FINAL)
    Q_PROPERTY(QString cancelLabel MEMBER cancelLabel_ FINAL)
public:
    ~LeaveConfirmation() override;
    Task<bool> agrees() override;
    /// Asks while the learner stays, for example before a fresh start.
    Q_INVOKABLE void ask() { hear().start(); }

signals:
    /// To what was asked with `ask`.
    void agreed();

private:
    Task<> hear();
    QPointer<Router> router_;  // where it was asked
    QString title_, message_, confirmLabel_, cancelLabel_;
    std::optional<Task<bool>> asked_;
};
