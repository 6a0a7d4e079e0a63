#pragma once
#include "core/task.h"
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

/// Holds the window open while a page would lose something, until the learner has agreed.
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
