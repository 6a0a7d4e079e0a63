#include "only_instance.h"
#include <QDBusConnection>
#include <QDBusMessage>

constexpr auto name = "example.quelta.Quelta", path = "/";

bool OnlyInstance::begin(const QString &location) {
    QDBusConnection bus = QDBusConnection::sessionBus();
    bus.registerObject(path, this, QDBusConnection::ExportAllSlots);
    if (!bus.isConnected() || bus.registerService(name)) return true;
    auto call = QDBusMessage::createMethodCall(name, path, name, "open");
    call.setArguments({location});
    bus.call(call, QDBus::BlockWithGui);
    return false;
}
