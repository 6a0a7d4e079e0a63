/*
 * Opens the file window of the desktop portal over D-Bus. `ask` subscribes to the answer, then
 * makes the call, and `take` receives the answer later as a signal. In between, `question_` holds
 * the object path of the request, by which the destructor can close the window.
 */
#include "desktop_file_chooser.h"
#include "native/desktop_service.h"
#include "native/picture.h"
#include <QDBusConnection>
#include <QDBusMetaType>
#include <QGuiApplication>
#include <QRandomGenerator>
#include <QStandardPaths>
#include <QWindow>

using Type = std::pair<uint, QString>;
using Kind = std::pair<QString, QList<Type>>;
constexpr auto service = "org.freedesktop.portal.Desktop", path = "/org/freedesktop/portal/desktop", request = "org.freedesktop.portal.Request";

/// The desktop keeps its window above the one that is named so.
static QString nameOf(const QWindow *window) {
    return window && QGuiApplication::platformName() == "xcb" ? "x11:" + QString::number(window->winId(), 16) : QString();
}

DesktopFileChooser::~DesktopFileChooser() {
    if (!question_.isEmpty()) QDBusConnection::sessionBus().send(QDBusMessage::createMethodCall(service, question_, request, "Close"));
}

Task<> DesktopFileChooser::ask(QString title, QString kind, QStringList endings, bool several) {
    // QtDBus can send the nested filters only if it knows their types, from the inner pair to the
    // outer list.
    qDBusRegisterMetaType<Type>();
    qDBusRegisterMetaType<QList<Type>>();
    qDBusRegisterMetaType<Kind>();
    qDBusRegisterMetaType<QList<Kind>>();
    QList<Type> readable;
    // The number tells how to read the text after it: 0 goes with a pattern such as "*.txt", 1
    // with a MIME type such as "image/png".
    for (const QString &ending : endings) readable += {0, "*." + ending};
    if (endings.isEmpty())
        for (const QByteArray &format : pictureFormats) readable += {1, "image/" + format};

    // The answer may come before the call has returned: whoever waits for it must know its place beforehand.
    auto bus = QDBusConnection::sessionBus();
    const QString token = "quelta" + QString::number(QRandomGenerator::global()->generate());
    // The portal builds the same path from the sender and the token: ":1.42" becomes "1_42", so
    // the path ends in "/request/1_42/" and the token.
    question_ = QString("%1/request/%2/%3").arg(path, bus.baseService().mid(1).replace('.', '_'), token);
    bus.connect(service, question_, request, "Response", this, SLOT(take(uint,QVariantMap)));
    auto call = QDBusMessage::createMethodCall(service, path, "org.freedesktop.portal.FileChooser", "OpenFile");
    call.setArguments({nameOf(QGuiApplication::focusWindow()), title,
                       QVariantMap{{"handle_token", token}, {"modal", true}, {"multiple", several}, {"filters", QVariant::fromValue(QList<Kind>{{kind, readable}})}}});
    try {
        co_await callDesktop(*this, call);
    } catch (const DesktopFailure &) {
        // No window is open, so the destructor must have nothing to close.
        question_.clear();
        emit missing(QUrl::fromLocalFile(QStandardPaths::writableLocation(endings.isEmpty() ? QStandardPaths::PicturesLocation : QStandardPaths::DocumentsLocation)));
    }
}

void DesktopFileChooser::take(uint refusal, const QVariantMap &results) {
    // The request ends with its answer. The path is cleared before the signal, since a receiver
    // may ask again at once and set a new one.
    question_.clear();
    emit answered(refusal ? QList<QUrl>() : QUrl::fromStringList(results["uris"].toStringList()));
}
