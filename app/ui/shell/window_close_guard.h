#pragma once
#include "core/task.h"
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

/// Delays closing the window until the learner has confirmed losing unsaved changes.
class WindowCloseGuard : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
protected:
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    bool eventFilter(QObject *where, QEvent *event) override;

private:
    Task<> closeAfter(Run run, Task<bool> agreement);
    LatestOnly attempts_;
    bool agreed_ = false;
};
