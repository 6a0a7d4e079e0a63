#pragma once
#include "chat_session_store.h"
#include "data/api/ai_archive_api.h"
#include "session.h"

/// The server takes no conversations at the moment.
struct AiArchiveUnavailable : std::exception {};
/// The learner has not agreed, on this device, to what the archive keeps.
struct AiArchiveConsentRequired : std::exception {};
/// It is not the archive any more that the learner saw.
struct AiArchiveChanged : std::exception {};

/// The copy of the learner's conversations on the server, and what this device knows of it.
class AiArchiveRepository : public QObject {
    Q_OBJECT
public:
    /// Tells between two steps whether the work may go on. It ends with a failure when it may not.
    using ShouldContinue = std::function<bool()>;

    explicit AiArchiveRepository(Session &session);

    Task<AiArchiveInfo> info() { return client().getAiArchiveInfo(); }
    /// Throws when conversations must not go there.
    void requireScope(const AiArchiveInfo &info) const;
    /// The learner agrees, here and for this archive only.
    Task<> acceptScope();

    /// Joins what is new there with the conversations here, then sends what is new here.
    Task<> synchronize(ShouldContinue shouldContinue);
    /// Joins everything that is there with the conversations here.
    Task<> restore(ShouldContinue shouldContinue, QString revision);
    Task<> remove(QString revision);
    /// Answers as soon as the archive is not as `known` any more.
    Task<AiArchiveInfo> waitForChange(AiArchiveInfo known, std::stop_token stop);

    /// Whether a conversation on this device is nowhere else.
    Task<bool> hasMore();

signals:
    /// Something was sent there.
    void sent();

private:
    struct Digest {
        QString body;
        Json about;
        QByteArray value;
    };
    using Revisions = QHash<QString, QString>;  // of conversations, by key

    AiArchiveControllerClient client() const { return session_.api.aiArchiveController(); }
    QString scopeKey() const { return "ai_archive_scope_v2:" + session_.userId; }
    QString receiptKey(const char *kind, const QString &name) const;
    Json receipt(const char *kind, const QString &name) const;
    Task<> keep(Preferences::Changes receipts);

    Task<> readDigests();
    bool isKnownThere(const QString &key, const QString &generation, const QString &revision) const;
    Task<Revisions> fetchNew(AiArchiveInfo info, ShouldContinue shouldContinue, bool all);
    struct Arrived {
        Json conversation;
        QByteArray digest;
    };
    Task<Arrived> fetch(
        QString generation, AiArchiveSession announced, ShouldContinue shouldContinue);
    Task<> send(ChatRecord record, QString generation, std::optional<QString> expected,
        ShouldContinue shouldContinue);

    Session &session_;
    ChatSessionStore &store_;
    QHash<QString, Digest> digests_;
    // Conversations there that can't be read, as when they are damaged or a newer version wrote
    // them. They stay as they are.
    Revisions unreadable_;
};
