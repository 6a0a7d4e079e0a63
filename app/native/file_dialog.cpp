#include "file_dialog.h"
#include "desktop_service.h"
#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMetaType>
#include <QGuiApplication>
#include <QRandomGenerator>
#include <QUrl>
#include <QWindow>

constexpr auto service = "org.freedesktop.portal.Desktop", path = "/org/freedesktop/portal/desktop", request = "org.freedesktop.portal.Request";

/// What a dialog offers to choose from, in the desktop's form.
struct FileType {
    enum : uint { Pattern, Mime } kind;
    QString name;
};
struct FileFilter {
    QString label;
    QList<FileType> types;
};
Q_DECLARE_METATYPE(FileType)
Q_DECLARE_METATYPE(FileFilter)

static QDBusArgument &operator<<(QDBusArgument &to, const FileType &type) {
    to.beginStructure();
    to << uint(type.kind) << type.name;
    to.endStructure();
    return to;
}
static QDBusArgument &operator<<(QDBusArgument &to, const FileFilter &filter) {
    to.beginStructure();
    to << filter.label << filter.types;
    to.endStructure();
    return to;
}
// The desktop never sends them back.
static const QDBusArgument &operator>>(const QDBusArgument &from, FileType &) { return from; }
static const QDBusArgument &operator>>(const QDBusArgument &from, FileFilter &) { return from; }

/// The window that the dialog belongs to, if the desktop can know it.
static QString ownWindow() {
    const QWindow *window = QGuiApplication::focusWindow();
    return window && QGuiApplication::platformName() == "xcb" ? "x11:" + QString::number(window->winId(), 16) : QString();
}

FileDialog::~FileDialog() {
    if (!question_.isEmpty()) QDBusConnection::sessionBus().send(QDBusMessage::createMethodCall(service, question_, request, "Close"));
}

Task<std::optional<QString>> FileDialog::choosePicture(QString title) {
    qDBusRegisterMetaType<FileType>();
    qDBusRegisterMetaType<QList<FileType>>();
    qDBusRegisterMetaType<FileFilter>();
    qDBusRegisterMetaType<QList<FileFilter>>();

    // The answer may come before the call has returned: whoever waits for it must know its place beforehand.
    auto bus = QDBusConnection::sessionBus();
    const QString token = "quelta" + QString::number(QRandomGenerator::global()->generate());
    question_ = QString("%1/request/%2/%3").arg(path, bus.baseService().mid(1).replace('.', '_'), token);
    bus.connect(service, question_, request, "Response", this, SLOT(take(uint,QVariantMap)));

    const QList<FileFilter> pictures{{"JPG, PNG, WebP", {{FileType::Mime, "image/jpeg"}, {FileType::Mime, "image/png"}, {FileType::Mime, "image/webp"}}}};
    auto call = QDBusMessage::createMethodCall(service, path, "org.freedesktop.portal.FileChooser", "OpenFile");
    call.setArguments({ownWindow(), title, QVariantMap{{"handle_token", token}, {"filters", QVariant::fromValue(pictures)}}});
    const Task<std::optional<QString>> answer = answer_.emplace().wait();
    co_await callDesktop(*this, call);
    const auto chosen = co_await answer;
    co_return chosen;
}

void FileDialog::take(uint refused, const QVariantMap &results) {
    question_.clear();
    const QStringList chosen = results.value("uris").toStringList();
    answer_->set(refused || chosen.isEmpty() ? std::nullopt : std::optional(QUrl(chosen.first()).toLocalFile()));
}
