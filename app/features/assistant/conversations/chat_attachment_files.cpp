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

/// The queue of writes and deletions, which a single thread runs for all sessions in the order of
/// their calls. The program waits for it at its end.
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

ChatAttachmentFiles::ChatAttachmentFiles(HostChannels &host, const QString &userId)
    : host_(host), user_(folderNameOf(userId)) {
    prepare().detach();
}

Task<> ChatAttachmentFiles::prepare() {
    try {
        co_await open();
    } catch (const std::exception &) {
        // The next call retries it.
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

QUrl ChatAttachmentFiles::urlOf(const QString &sessionKey, const QString &id) const {
    const QByteArray unwritten = unwritten_.value(sessionKey).value(id);
    if (!unwritten.isEmpty()) return QUrl::fromEncoded("data:;base64," + unwritten.toBase64());
    return QUrl::fromLocalFile(pathOf(sessionKey, id));
}

Task<> ChatAttachmentFiles::save(QString sessionKey, QHash<QString, QByteArray> files) {
    if (!std::ranges::all_of(files.keys(), canBeName)) throw std::invalid_argument("id");
    unwritten_[sessionKey].insert(files);
    co_await write();
}

/// Writes what is still in memory, all at once: the window may close meanwhile.
Task<> ChatAttachmentFiles::write() {
    co_await open();
    std::vector<Task<>> all;
    for (const auto &[sessionKey, files] : unwritten_.asKeyValueRange())
        for (const auto &[id, content] : files.asKeyValueRange())
            if (!writing_.contains(id)) all.push_back(write(sessionKey, id, content));
    for (const Task<> &each : all) co_await each;
}

Task<> ChatAttachmentFiles::write(QString sessionKey, QString id, QByteArray content) {
    writing_ += id;
    const bool written = co_await inBackground(
        [path = pathOf(sessionKey, id), content] {
            return QDir().mkpath(QFileInfo(path).path()) && writeAtomically(path, content);
        },
        disk());
    writing_ -= id;
    if (written) unwritten_[sessionKey].remove(id);
}

Task<std::optional<QByteArray>> ChatAttachmentFiles::read(QString sessionKey, QString id) {
    if (const auto files = unwritten_.value(sessionKey); files.contains(id)) co_return files[id];
    co_return co_await inBackground(
        [path = pathOf(sessionKey, id)]() -> std::optional<QByteArray> {
            QFile file(path);
            return !path.isEmpty() && file.open(QFile::ReadOnly) ? std::optional(file.readAll())
                                                                 : std::nullopt;
        },
        disk());
}

Task<bool> ChatAttachmentFiles::exist() {
    if (!unwritten_.isEmpty()) co_return true;
    if (root_.isEmpty()) co_return false;
    co_return co_await inBackground(
        [folder = root_ + '/' + user_] {
            return QDirIterator(folder, QDir::Files, QDirIterator::Subdirectories).hasNext();
        },
        disk());
}

Task<> ChatAttachmentFiles::retainOnly(QString sessionKey, QSet<QString> ids) {
    unwritten_[sessionKey].removeIf([&](const auto &file) { return !ids.contains(file.key()); });
    if (unwritten_.value(sessionKey).isEmpty()) unwritten_.remove(sessionKey);
    if (root_.isEmpty()) co_return;
    if (!unwritten_.isEmpty()) co_await write();
    co_await inBackground(
        [folder = folderOf(sessionKey), ids] {
            for (const QFileInfo &file : QDir(folder).entryInfoList(QDir::Files | QDir::Hidden))
                if (!ids.contains(file.fileName())) QFile::remove(file.filePath());
        },
        disk());
}

Task<> ChatAttachmentFiles::deleteAllOf(QString userId) {
    if (folderNameOf(userId) == user_) unwritten_.clear();
    co_await open();
    co_await inBackground(
        [folder = root_ + '/' + folderNameOf(userId)] { QDir(folder).removeRecursively(); },
        disk());
}
