#include "screen_reader.h"
#include "core/waiting.h"
#include "desktop_service.h"
#include <QDBusArgument>
#include <QDBusConnection>

using namespace std::chrono_literals;

constexpr auto service = "org.a11y.atspi.Registry", path = "/org/a11y/atspi/registry";

/// The connection of Qt, which it opens before accessibility is active.
static QDBusConnection accessibilityBus() { return QDBusConnection("a11y"); }

/// Only those who speak need to know that a name has changed. An event such as "Object:" stands for
/// all that begin like it.
static bool isForSpeech(const QString &event) {
    const QString beginning = event.split(':', Qt::SkipEmptyParts).join(':');
    return QString("Object:PropertyChange:AccessibleName").startsWith(beginning);
}

ScreenReaderStatus::ScreenReaderStatus() {
    QAccessible::installActivationObserver(this);
    if (QAccessible::isActive()) accessibilityActiveChanged(true);
}

ScreenReaderStatus::~ScreenReaderStatus() { QAccessible::removeActivationObserver(this); }

void ScreenReaderStatus::accessibilityActiveChanged(bool active) {
    reading_.cancel();
    if (!active) return set(false);
    for (const auto *signal : {"EventListenerRegistered", "EventListenerDeregistered"})
        accessibilityBus().connect(service, path, service, signal, this, SLOT(ask()));
    ask();
}

void ScreenReaderStatus::ask() { read(reading_.start()).detach(); }

/// Debounced, since Orca replaces its listeners when another program gets the focus.
Task<> ScreenReaderStatus::read(Run) {
    co_await pause(*this, 100ms);
    const auto call = QDBusMessage::createMethodCall(service, path, service, "GetRegisteredEvents");
    try {
        const QVariantList answer = co_await callDBus(*this, call, accessibilityBus());
        const auto listeners = qdbus_cast<QList<std::pair<QString, QString>>>(answer.value(0));
        set(std::ranges::any_of(
            listeners, [](const auto &each) { return isForSpeech(each.second); }));
        // in doubt, assume that there is one, so that nobody is asked for handwriting in vain
    } catch (const DBusFailure &) { set(true); }
}

void ScreenReaderStatus::set(bool running) {
    if (std::exchange(running_, running) != running) emit changed();
}
