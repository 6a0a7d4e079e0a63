#pragma once
#include "core/leave_guard.h"
#include "core/router.h"

/// Asks for confirmation before its page closes, for any reason: back button, change of tabs,
/// closing the window or signing out. The default texts are for unsaved changes. Concurrent calls
/// share one question. While the page is `saving`, leaving waits for the result, and asks only if
/// it failed.
class LeaveConfirmation : public LeaveGuard {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER title_ FINAL)
    Q_PROPERTY(QString message MEMBER message_ FINAL)
    Q_PROPERTY(QString confirmLabel MEMBER confirmLabel_ FINAL)
    Q_PROPERTY(QString cancelLabel MEMBER cancelLabel_ FINAL)
public:
    LeaveConfirmation();
    ~LeaveConfirmation() override;
    Task<bool> confirmLeaving(bool signingOut = false) override;
    /// Asks without leaving the page, for example before starting over.
    Q_INVOKABLE void ask() { askAndSignal().detach(); }

signals:
    /// Confirms a question of `ask`.
    void agreed();

private:
    Task<> askAndSignal();
    QPointer<Router> router_;  // the router that shows the question
    QString title_, message_, confirmLabel_, cancelLabel_;
    std::optional<Task<bool>> asked_;
};
