#include "desktop_file_chooser.h"
#include "core/picture.h"
#include "desktop_service.h"
#include "window_system.h"
#include <QDBusConnection>
#include <QDBusMetaType>
#include <QDir>
#include <QGuiApplication>
#include <QRandomGenerator>

using Type = std::pair<uint, QString>;
using Kind = std::pair<QString, QList<Type>>;
constexpr auto service = "org.freedesktop.portal.Desktop", path = "/org/freedesktop/portal/desktop",
               request = "org.freedesktop.portal.Request";

/// Matches lower and upper case, which the portal distinguishes.
static QString patternOf(const QString &ending) {
    QString pattern = "*.";
    for (const QChar letter : ending)
        pattern += QString("[%1%2]").arg(letter.toLower()).arg(letter.toUpper());
    return pattern;
}

DesktopFileChooser::~DesktopFileChooser() {
    if (!question_.isEmpty())
        QDBusConnection::sessionBus().send(
            QDBusMessage::createMethodCall(service, question_, request, "Close"));
}

void DesktopFileChooser::choose(
    const QString &title, const QString &kind, const QStringList &endings, bool several) {
    qDBusRegisterMetaType<Type>();
    qDBusRegisterMetaType<QList<Type>>();
    qDBusRegisterMetaType<Kind>();
    qDBusRegisterMetaType<QList<Kind>>();
    QList<Type> readable;
    for (const QString &ending : endings) readable += {0, patternOf(ending)};
    if (endings.isEmpty())
        for (const QByteArray &format : pictureFormats) readable += {1, "image/" + format};
    ask("OpenFile", title,
        {{"multiple", several}, {"filters", QVariant::fromValue(QList<Kind>{{kind, readable}})}},
        endings.isEmpty() ? QStandardPaths::PicturesLocation : QStandardPaths::DocumentsLocation)
        .detach();
}

void DesktopFileChooser::place(const QString &title, const QString &name) {
    ask("SaveFile", title, {{"current_name", name}}, QStandardPaths::DocumentsLocation).detach();
}

Task<> DesktopFileChooser::ask(
    QString method, QString title, QVariantMap options, QStandardPaths::StandardLocation usual) {
    // The response may arrive before the call returns, so we choose the token, and thereby know the
    // path of the request in advance.
    auto bus = QDBusConnection::sessionBus();
    const QString token = "quelta" + QString::number(QRandomGenerator::global()->generate());
    question_ =
        QString("%1/request/%2/%3").arg(path, bus.baseService().mid(1).replace('.', '_'), token);
    bus.connect(service, question_, request, "Response", this, SLOT(take(uint, QVariantMap)));
    auto call =
        QDBusMessage::createMethodCall(service, path, "org.freedesktop.portal.FileChooser", method);
    options["handle_token"] = token;
    options["modal"] = true;
    call.setArguments({portalWindowId(QGuiApplication::focusWindow()), title, options});
    try {
        co_await callDBus(*this, call);
    } catch (const DBusFailure &) {
        question_.clear();
        const QString folder = QStandardPaths::writableLocation(usual);
        emit missing(QUrl::fromLocalFile(QDir(folder).exists() ? folder : QDir::homePath()));
    }
}

void DesktopFileChooser::take(uint refusal, const QVariantMap &results) {
    question_.clear();
    emit answered(refusal ? QList<QUrl>() : QUrl::fromStringList(results["uris"].toStringList()));
}
