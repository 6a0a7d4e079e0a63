/*
 * Keeps the inhibition in line with the set of callers that need it. setNeeded() changes the set
 * and starts follow() unless it is running already; changes made while that waits for D-Bus are
 * seen by its next check.
 */
#include "wake_lock.h"
#include "desktop_service.h"
#include <QDBusConnection>

static QDBusMessage screenSaver(const QString &method, const QVariantList &arguments) {
    auto call = QDBusMessage::createMethodCall("org.freedesktop.ScreenSaver",
        "/org/freedesktop/ScreenSaver", "org.freedesktop.ScreenSaver", method);
    call.setArguments(arguments);
    return call;
}

WakeLock::~WakeLock() {
    if (cookie_) QDBusConnection::sessionBus().send(screenSaver("UnInhibit", {*cookie_}));
}

void WakeLock::setNeeded(const QString &who, bool needed) {
    if (needed) needs_.insert(who);
    else needs_.remove(who);
    if (!following_) follow().detach();
}

Task<> WakeLock::follow() {
    following_ = true;
    try {
        // True while the two disagree: a cookie that nobody needs, or a need without a cookie.
        while (cookie_.has_value() == needs_.isEmpty()) {
            if (cookie_) {
                co_await callDBus(
                    *this, screenSaver("UnInhibit", {*std::exchange(cookie_, std::nullopt)}));
            } else {
                const QVariantList answer =
                    co_await callDBus(*this, screenSaver("Inhibit", {"Quelta", "Studying"}));
                cookie_ = answer.value(0).toUInt();
            }
        }
    } catch (const DBusFailure &) {}
    // After a failure, the next setNeeded() tries again.
    following_ = false;
}
