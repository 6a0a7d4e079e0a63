#pragma once
#include "core/task.h"
#include <QDBusVariant>

/// What the learner chose for the whole desktop. Light, with motion and text of the usual size
/// until the desktop says otherwise.
class SystemAppearance : public QObject {
    Q_OBJECT
public:
    SystemAppearance();
    bool dark() const { return dark_; }
    bool reducedMotion() const { return reducedMotion_ || !animations_; }
    double textScale() const { return textScale_; }

signals:
    void changed();

private slots:
    void take(const QString &group, const QString &key, const QDBusVariant &value);

private:
    Task<> read();

    bool dark_ = false, reducedMotion_ = false, animations_ = true;
    double textScale_ = 1;
};
