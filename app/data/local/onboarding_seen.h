#pragma once
#include "config/preferences.h"

/// Whether the user has seen the welcome on this device.
class OnboardingSeen {
public:
    OnboardingSeen(Preferences &preferences, const QString &userId);
    bool seen() const { return seen_; }
    void markSeen();

private:
    Preferences &preferences_;
    const QString key_;
    bool seen_;
};
