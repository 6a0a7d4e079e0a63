#pragma once
#include "core/task.h"
#include <QDBusConnection>
#include <QDBusMessage>

/// A D-Bus call that failed.
struct DBusFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Calls a method and returns its results.
Task<QVariantList> callDBus(QObject &owner, const QDBusMessage &call,
    const QDBusConnection &bus = QDBusConnection::sessionBus());
