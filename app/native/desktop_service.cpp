#include "desktop_service.h"
#include <QDBusConnection>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

Task<QVariantList> callDesktop(QObject &owner, const QDBusMessage &call) {
    const auto answer = std::make_shared<Answer<QVariantList>>();
    auto *watcher = new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(call), &owner);
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher, answer] {
        const QDBusMessage reply = QDBusPendingReply<>(*watcher).reply();
        if (reply.type() == QDBusMessage::ReplyMessage) answer->set(reply.arguments());
        else answer->fail(std::make_exception_ptr(DesktopFailure(reply.errorMessage().toStdString())));
        watcher->deleteLater();
    });
    return answer->wait();
}
