#pragma once
#include "chat_session_store.h"
#include "data/api/ai_archive_api.h"
#include "session.h"

/// The server currently accepts no conversations.
struct AiArchiveUnavailable : std::exception {};
/// The learner has not consented to the archive on this device.
struct AiArchiveConsentRequired : std::exception {};
/// The archive was replaced since the learner saw it.
struct AiArchiveChanged : std::exception {};

/// The archive of the learner's conversations on the server, with the synchronization state of this
/// device.
class AiArchiveRepository : public QObject {
    Q_OBJECT
public:
    /// Called between two steps. If it returns false, the operation throws.
    using ShouldContinue = std::function<bool()>;

    explicit AiArchiveRepository(Session &session);

    Task<AiArchiveInfo> info() { return client().getAiArchiveInfo(); }
    /// Throws if conversations must not be uploaded to this archive.
    void requireScope(const AiArchiveInfo &info) const;
    /// Stores the consent for this device and archive.
    Task<> acceptScope();

    /// Merges remote changes into the local conversations, then uploads local changes.
    Task<> synchronize(ShouldContinue shouldContinue);
    /// Merges the whole archive into the local conversations.
    Task<> restore(ShouldContinue shouldContinue, QString revision);
    Task<> remove(QString revision);
    /// Completes when the archive differs from `known`.
    Task<AiArchiveInfo> waitForChange(AiArchiveInfo known, std::stop_token stop);

    /// Whether a local conversation isn't in the archive.
    Task<bool> hasMore();

private:
    struct Digest {
        QString body;
        Json about;
        QByteArray value;
    };
    using Revisions = QHash<QString, QString>;  // by conversation key

    AiArchiveControllerClient client() const { return session_.api.aiArchiveController(); }
    QString scopeKey() const { return "ai_archive_scope_v2:" + session_.userId; }
    QString receiptKey(const char *kind, const QString &name) const;
    Json receipt(const char *kind, const QString &name) const;
    Task<> saveReceipts(Preferences::Changes receipts);

    Task<> readDigests();
    bool isKnownThere(const QString &key, const QString &generation, const QString &revision) const;
    Task<Revisions> fetchNew(AiArchiveInfo info, ShouldContinue shouldContinue, bool all);
    struct Arrived {
        QByteArray conversation, digest;
    };
    Task<Arrived> fetch(
        QString generation, AiArchiveSession announced, ShouldContinue shouldContinue);
    Task<> send(ChatRecord record, QString generation, std::optional<QString> expected,
        ShouldContinue shouldContinue);

    Session &session_;
    ChatSessionStore &store_;
    QHash<QString, Digest> digests_;
    // Remote conversations that are damaged or from a newer version. They are left unchanged.
    Revisions unreadable_;
};
