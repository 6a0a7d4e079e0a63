#pragma once
#include "task.h"
#include <QtQml/qqmlregistration.h>

/// Stands in a page and has a say before the learner leaves it.
class LeaveGuard : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool when MEMBER when FINAL)
public:
    virtual Task<bool> agrees() = 0;
    bool when = false;
};

/// Stands in a page and takes the way back for itself, as that out of an edit mode. The page stays.
class BackStep : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool when MEMBER when FINAL)
public:
    bool when = true;

signals:
    void taken();
};
