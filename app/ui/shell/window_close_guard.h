#pragma once
#include "core/task.h"
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

class QSessionManager;

/// Delays closing the window, and logging out of the desktop, until the learner has confirmed
/// losing unsaved changes.
class WindowCloseGuard : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
public:
    WindowCloseGuard();

protected:
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    bool eventFilter(QObject *where, QEvent *event) override;

private:
    Task<bool> confirmLeaving();
    Task<> closeAfter(Run run, Task<bool> agreement);
    void confirmLogout(QSessionManager &desktop);
    Task<> logOutAfter(Task<bool> agreement, QSessionManager &desktop);
    LatestOnly attempts_;
    bool agreed_ = false;
};
