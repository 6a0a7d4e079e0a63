#pragma once
#include "native/desktop.h"
#include <QDBusMessage>
#include <QUrl>

/// Fake file dialog of the desktop, which returns `file`, or is cancelled if that is empty.
class FileChooser : public QDBusVirtualObject {
public:
    explicit FileChooser(Desktop &desktop) : desktop_(desktop) {
        desktop.offer("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop", *this);
    }
    QString file;
    int opened = 0;
    QVariantMap options;  // of the last call

    bool handleMessage(const QDBusMessage &call, const QDBusConnection &bus) override {
        if (call.interface() != "org.freedesktop.portal.FileChooser") return false;
        ++opened;
        options = qdbus_cast<QVariantMap>(call.arguments()[2]);
        const QString place = call.path() + "/request/" + call.service().mid(1).replace('.', '_') +
            '/' + options["handle_token"].toString();
        bus.send(call.createReply(QVariant::fromValue(QDBusObjectPath(place))));
        auto answer =
            QDBusMessage::createSignal(place, "org.freedesktop.portal.Request", "Response");
        answer.setArguments({file.isEmpty() ? 1u : 0u,
            QVariantMap{{"uris", QStringList(QUrl::fromLocalFile(file).toString())}}});
        desktop_.send(answer);
        return true;
    }
    QString introspect(const QString &) const override { return {}; }

private:
    Desktop &desktop_;
};
