#pragma once
#include "core/app_engine.h"

/// What the system wishes for every application.
struct SystemLook {
    bool dark = false;
    bool reducedMotion = false;
    double textScale = 1;
    bool operator==(const SystemLook &) const = default;
};

/// The look of one running instance: what the learner chose, or else what the system wishes.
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
    bool dark() const { return mode_ == Dark || (mode_ == System && system_.dark); }
    bool reducedMotion() const { return system_.reducedMotion; }
    double textScale() const { return system_.textScale; }

    void setMode(Mode mode) { if (std::exchange(mode_, mode) != mode) emit changed(); }
    void setSystem(SystemLook system) { if (std::exchange(system_, system) != system) emit changed(); }

signals:
    void changed();

private:
    Mode mode_ = System;
    SystemLook system_;
};

REACHED_BY_NAME(Appearance, Appearance)
