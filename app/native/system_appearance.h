#pragma once
#include "core/task.h"
#include <QDBusVariant>

/// Appearance settings of the desktop. Light, with animations and normal text size, until the
/// desktop responds.
class SystemAppearance : public QObject {
    Q_OBJECT
public:
    SystemAppearance();
    bool dark() const { return dark_; }
    bool reducedMotion() const { return reducedMotion_ || !animations_; }
    /// Without what the desktop enlarges itself.
    double textScale() const;

signals:
    void changed();

private slots:
    void take(const QString &group, const QString &key, const QDBusVariant &value);

private:
    Task<> read();

    bool dark_ = false, reducedMotion_ = false, animations_ = true;
    double textScale_ = 1;
};
