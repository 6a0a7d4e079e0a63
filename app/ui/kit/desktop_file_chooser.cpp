#include "desktop_file_chooser.h"
#include "native/desktop_service.h"
#include <QDBusConnection>
#include <QDBusMetaType>
#include <QGuiApplication>
#include <QImageReader>
#include <QStandardPaths>
#include <QWindow>

using Type = std::pair<uint, QString>;
using Kind = std::pair<QString, QList<Type>>;
constexpr auto service = "org.freedesktop.portal.Desktop", portal = "org.freedesktop.portal.";

/// The desktop keeps its window above the one that is named so.
static QString nameOf(const QWindow *window) {
    return window && QGuiApplication::platformName() == "xcb" ? "x11:" + QString::number(window->winId(), 16) : QString();
}

Task<> DesktopFileChooser::ask(QString title, QString kind) {
    qDBusRegisterMetaType<Type>();
    qDBusRegisterMetaType<QList<Type>>();
    qDBusRegisterMetaType<Kind>();
    qDBusRegisterMetaType<QList<Kind>>();
    QList<Type> readable;
    for (const QByteArray &type : QImageReader::supportedMimeTypes()) readable += {1, type};
    QDBusConnection::sessionBus().connect(service, {}, portal + QString("Request"), "Response", this, SLOT(take(uint,QVariantMap)));
    auto call = QDBusMessage::createMethodCall(service, "/org/freedesktop/portal/desktop", portal + QString("FileChooser"), "OpenFile");
    call.setArguments({nameOf(QGuiApplication::focusWindow()), title, QVariantMap{{"modal", true}, {"filters", QVariant::fromValue(QList<Kind>{{kind, readable}})}}});
    try {
        co_await callDesktop(*this, call);
    } catch (const DesktopFailure &) {
        emit missing(QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation)));
    }
}

void DesktopFileChooser::take(uint refusal, const QVariantMap &results) {
    emit answered(refusal ? QUrl() : QUrl(results["uris"].toStringList().value(0)));
}
