#pragma once
#include "core/task.h"
#include <QDBusMessage>

/// A service of the desktop that is missing or refused a call.
struct DBusFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Calls a service of the learner's desktop (D-Bus) and gives what it answers.
Task<QVariantList> callDBus(QObject &owner, const QDBusMessage &call);
