#pragma once
#include "core/task.h"
#include <QDBusVariant>

/// What the learner chose for the whole desktop. Light and with motion until the desktop says otherwise.
class SystemAppearance : public QObject {
    Q_OBJECT
public:
    SystemAppearance();
    bool dark() const { return dark_; }
    bool reducedMotion() const { return reducedMotion_ || !animations_; }

signals:
    void changed();

private slots:
    void take(const QString &group, const QString &key, const QDBusVariant &value);

private:
    Task<> read();

    bool dark_ = false, reducedMotion_ = false, animations_ = true;
};
