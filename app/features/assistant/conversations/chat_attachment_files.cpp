#include "chat_attachment_files.h"
#include "core/background.h"
#include "core/atomic_file.h"
#include "data/local/learner_folder.h"
#include "native/host_channels.h"
#include <QDirIterator>
#include <QRegularExpression>
#include <QThreadPool>

static bool canBeName(const QString &id) {
    static const QRegularExpression token("\\A[A-Za-z0-9_-]{1,64}\\z");
    return token.match(id).hasMatch();
}

/// A single thread for all sessions, so that writes and deletions run in the order of their calls.
/// The program waits for it at its end.
static QThreadPool &disk() {
    static QThreadPool thread;
    static const bool begun = [] {
        thread.setMaxThreadCount(1);
        qAddPostRoutine([] { thread.waitForDone(); });
        return true;
    }();
    Q_UNUSED(begun)
    return thread;
}

static void write(const QString &path, const QByteArray &content) {
    if (!QDir().mkpath(QFileInfo(path).path()) || !writeAtomically(path, content))
        throw std::runtime_error("The attachment can't be saved");
}

ChatAttachmentFiles::ChatAttachmentFiles(HostChannels &host, const QString &userId)
    : host_(host), user_(folderNameOf(userId)) {
    prepare().start();
}

Task<> ChatAttachmentFiles::prepare() {
    try {
        co_await open();
    } catch (const std::exception &) {
        // The next call tries again.
    }
}

Task<> ChatAttachmentFiles::open() {
    if (!root_.isEmpty()) co_return;
    const QString folder = (co_await host_.invoke("quelta/storage", "attachmentsDir")).toString();
    if (folder.isEmpty()) throw std::runtime_error("quelta/storage gave no folder");
    root_ = folder;
}

QString ChatAttachmentFiles::folderOf(const QString &sessionKey) const {
    return root_ + '/' + user_ + '/' + folderNameOf(sessionKey);
}
QString ChatAttachmentFiles::pathOf(const QString &sessionKey, const QString &id) const {
    return root_.isEmpty() || !canBeName(id) ? QString() : folderOf(sessionKey) + '/' + id;
}

Task<> ChatAttachmentFiles::save(QString sessionKey, QHash<QString, QByteArray> files) {
    co_await open();
    for (const auto &[id, content] : files.asKeyValueRange()) {
        const QString path = pathOf(sessionKey, id);
        if (path.isEmpty()) throw std::invalid_argument("id");
        co_await inBackground([path, content] { write(path, content); }, disk());
    }
}

Task<std::optional<QByteArray>> ChatAttachmentFiles::read(QString sessionKey, QString id) {
    co_return co_await inBackground(
        [path = pathOf(sessionKey, id)]() -> std::optional<QByteArray> {
            QFile file(path);
            return !path.isEmpty() && file.open(QFile::ReadOnly) ? std::optional(file.readAll())
                                                                 : std::nullopt;
        },
        disk());
}

Task<bool> ChatAttachmentFiles::exist() {
    if (root_.isEmpty()) co_return false;
    co_return co_await inBackground(
        [folder = root_ + '/' + user_] {
            return QDirIterator(folder, QDir::Files, QDirIterator::Subdirectories).hasNext();
        },
        disk());
}

Task<> ChatAttachmentFiles::retainOnly(QString sessionKey, QSet<QString> ids) {
    if (root_.isEmpty()) co_return;
    co_await inBackground(
        [folder = folderOf(sessionKey), ids] {
            for (const QFileInfo &file : QDir(folder).entryInfoList(QDir::Files | QDir::Hidden))
                if (!ids.contains(file.fileName())) QFile::remove(file.filePath());
        },
        disk());
}

Task<> ChatAttachmentFiles::deleteAllOf(QString userId) {
    co_await open();
    co_await inBackground(
        [folder = root_ + '/' + folderNameOf(userId)] { QDir(folder).removeRecursively(); },
        disk());
}
