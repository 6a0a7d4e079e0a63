#include "ai_backup_repository.h"
#include "core/background.h"
#include "core/convert.h"
#include "core/json/codec.h"
#include "data/repositories/retry_unanswered.h"
#include "session.h"

AiBackupRepository::AiBackupRepository(Session &session)
    : session_(session), archive_(session.service<AiArchiveRepository>()) {}

Task<AiBackupInfo> AiBackupRepository::info() {
    const AiArchiveInfo archive = co_await archive_.info();
    if (!archive.generation) co_return co_await session_.api.aiBackupController().getAiBackupInfo();
    co_return convert<AiBackupInfo>(archive);
}

/// Awaits a response about the old document, which another device may have deleted.
template <class T>
static Task<T> unlessDeleted(const QObject &, Task<T> answer) {
    try {
        co_return co_await answer;
    } catch (const HttpFailure &) {
        if (isNotFound(std::current_exception())) throw AiArchiveChanged();
        throw;
    }
}

Task<AiBackupResponse> AiBackupRepository::oldDocument() {
    return unlessDeleted(*this, session_.api.aiBackupController().downloadAiBackup());
}

Task<AiBackupResponse> AiBackupRepository::download() {
    const AiBackupResponse backup = co_await oldDocument();
    if (backup.schemaVersion != 1) throw JsonFormatError("Unsupported backup");
    co_return backup;
}

static QList<QByteArray> conversationsIn(const QString &snapshot) {
    const Json all = parseJson(snapshot);
    QList<QByteArray> conversations;
    QSet<QString> keys;
    for (const Json &conversation : itemsOf(entryOf(all, "sessions"))) {
        keys += decodeText(entryOf(conversation, "sessionKey"));
        conversations += jsonBytes(conversation);
    }
    if (keys.size() != conversations.size()) throw JsonFormatError("Invalid conversation");
    return conversations;
}

Task<> AiBackupRepository::restore(AiBackupInfo seen, Checkpoint checkpoint) {
    const AiArchiveInfo archive = co_await archive_.info();
    if (archive.generation) {
        if (archive.sessionCount < seen.sessionCount) throw AiArchiveChanged();
        co_return co_await archive_.restore(checkpoint);
    }
    const AiBackupResponse backup = co_await oldDocument();
    if (backup.schemaVersion != 1 || backup.revision != seen.revision) throw AiArchiveChanged();
    try {
        const QList<QByteArray> conversations =
            co_await inBackground([backup] { return conversationsIn(backup.snapshotJson); });
        if (checkpoint) co_await checkpoint();
        co_await session_.service<ChatSessionStore>().merge(conversations);
    } catch (const JsonError &) { throw AiArchiveLegacyRecoveryRequired(); }
}

Task<> AiBackupRepository::remove(QString revision) {
    const AiArchiveInfo archive = co_await archive_.info();
    if (archive.generation) co_await archive_.remove(revision);
    else
        co_await unlessDeleted(*this, removeIdempotently(*this, [=, this] {
            return session_.api.aiBackupController().deleteAiBackup(revision);
        }));
}
