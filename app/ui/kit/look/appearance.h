#pragma once
#include "core/app_engine.h"

/// Appearance settings of the desktop.
struct SystemLook {
    bool dark = false;
    bool reducedMotion = false;
    double textScale = 1;
    bool operator==(const SystemLook &) const = default;
};

/// Appearance of a running instance, by the learner's settings or those of the desktop.
class Appearance : public QObject {
    Q_OBJECT
    Q_PROPERTY(Mode mode READ mode WRITE setMode NOTIFY changed FINAL)
    Q_PROPERTY(bool dark READ dark NOTIFY changed FINAL)
    Q_PROPERTY(bool reducedMotion READ reducedMotion NOTIFY changed FINAL)
    Q_PROPERTY(double textScale READ textScale NOTIFY changed FINAL)
public:
    enum Mode { System, Light, Dark };
    Q_ENUM(Mode)

    Mode mode() const { return mode_; }
    bool dark() const { return dark(mode_, system_); }
    bool reducedMotion() const { return system_.reducedMotion; }
    double textScale() const { return system_.textScale; }

    void setMode(Mode mode) { take(mode, system_); }
    void setSystem(SystemLook system) { take(mode_, system); }

signals:
    /// Emitted before the colours change, while the window still shows the old ones.
    void aboutToChangeColors();
    void changed();

private:
    static bool dark(Mode mode, const SystemLook &system) {
        return mode == Dark || (mode == System && system.dark);
    }
    void take(Mode mode, SystemLook system) {
        if (mode == mode_ && system == system_) return;
        if (dark(mode, system) != dark()) emit aboutToChangeColors();
        mode_ = mode;
        system_ = system;
        emit changed();
    }

    Mode mode_ = System;
    SystemLook system_;
};

REGISTER_QML_SINGLETON(Appearance, Appearance)
