#include "desktop_service.h"
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

Task<QVariantList> callDBus(QObject &owner, const QDBusMessage &call, const QDBusConnection &bus) {
    const auto answer = std::make_shared<Promise<QVariantList>>();
    if (!bus.isConnected()) {  // without a bus, the call would never return
        answer->fail(std::make_exception_ptr(DBusFailure("There is no desktop session")));
        return answer->wait();
    }
    auto *watcher = new QDBusPendingCallWatcher(bus.asyncCall(call), &owner);
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher, answer] {
        const QDBusMessage reply = QDBusPendingReply<>(*watcher).reply();
        if (reply.type() == QDBusMessage::ReplyMessage) answer->set(reply.arguments());
        else answer->fail(std::make_exception_ptr(DBusFailure(reply.errorMessage().toStdString())));
        watcher->deleteLater();
    });
    return answer->wait();
}
