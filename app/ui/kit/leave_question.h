#pragma once
#include "core/leaving.h"
#include "core/router.h"

/// Asks before its page is left, by the arrow, the back key or the page's own tab. What it says by itself fits unsaved changes.
class LeaveQuestion : public LeaveGuard {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title MEMBER title_ FINAL)
    Q_PROPERTY(QString message MEMBER message_ FINAL)
    Q_PROPERTY(QString confirmLabel MEMBER confirmLabel_ FINAL)
public:
    ~LeaveQuestion() override;
    Task<bool> agrees() override;

private:
    QPointer<Router> router_;  // where it was asked
    QString title_, message_, confirmLabel_;
};
