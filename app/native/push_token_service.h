#pragma once
#include "core/task.h"

/// Push notifications that remind the learner to study.
class PushTokenService : public QObject {
public:
    enum Permission { Granted, Denied, Unavailable };
    /// Asks for the permission to show notifications.
    virtual Task<Permission> requestPermission() = 0;
    /// Returns whether the server can send notifications to this device.
    virtual Task<bool> registerToken() = 0;
    /// Stops the notifications, as far as possible.
    virtual Task<> unregisterToken() = 0;
};

/// For platforms without push notifications.
class UnavailablePushTokenService : public PushTokenService {
public:
    Task<Permission> requestPermission() override { co_return Unavailable; }
    Task<bool> registerToken() override { co_return false; }
    Task<> unregisterToken() override { co_return; }
};
