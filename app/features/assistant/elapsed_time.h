#pragma once
#include "core/date_time.h"

/// Time since a message. `Date.now()` of QML would use the clock of the device, which may be wrong.
class ElapsedTime : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static int secondsSince(const QDateTime &time) {
        return int(time.secsTo(DateTime::now().local()));
    }
};
