#pragma once
#include "core/task.h"

/// Lets the server remind the learner to study, by notifications on this device.
class PushTokenService : public QObject {
public:
    enum Permission { Granted, Denied, Unavailable };
    /// Whether the learner allows notifications, where there are any.
    virtual Task<Permission> requestPermission() = 0;
    /// True when the server can reach this device from now on.
    virtual Task<bool> registerToken() = 0;
    /// Ends the reminders here, as far as possible.
    virtual Task<> unregisterToken() = 0;
};

/// Stands in where no push service reaches the device.
class UnavailablePushTokenService : public PushTokenService {
public:
    Task<Permission> requestPermission() override { co_return Unavailable; }
    Task<bool> registerToken() override { co_return false; }
    Task<> unregisterToken() override { co_return; }
};
