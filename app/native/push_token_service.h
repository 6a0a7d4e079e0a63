#pragma once
#include "core/task.h"

/// Push notifications that remind the learner to study.
class PushTokenService : public QObject {
public:
    /// Whether this device can receive notifications at all.
    virtual bool isAvailable() const = 0;
    /// Asks for the permission to show notifications. Returns whether it was granted.
    virtual Task<bool> requestPermission() = 0;
    /// Returns whether the server can send notifications to this device.
    virtual Task<bool> registerToken() = 0;
    /// Stops the notifications, as far as possible.
    virtual Task<> unregisterToken() = 0;
};

/// For platforms without push notifications.
class UnavailablePushTokenService : public PushTokenService {
public:
    bool isAvailable() const override { return false; }
    Task<bool> requestPermission() override { co_return false; }
    Task<bool> registerToken() override { co_return false; }
    Task<> unregisterToken() override { co_return; }
};
