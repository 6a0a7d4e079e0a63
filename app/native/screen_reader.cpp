#include "screen_reader.h"
#include "desktop_service.h"
#include <QAccessible>
#include <QDBusVariant>

Task<bool> isScreenReaderRunning(QObject &owner) {
    if (!QAccessible::isActive()) co_return false;
    auto call = QDBusMessage::createMethodCall(
        "org.a11y.Bus", "/org/a11y/bus", "org.freedesktop.DBus.Properties", "Get");
    call.setArguments({"org.a11y.Status", "ScreenReaderEnabled"});
    try {
        const QVariantList answer = co_await callDBus(owner, call);
        co_return answer.value(0).value<QDBusVariant>().variant().toBool();
        // in doubt, assume that there is one, so that nobody is asked for handwriting in vain
    } catch (const DBusFailure &) { co_return true; }
}
