#pragma once
#include "archive_list.h"
#include "archive_receipts.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "session.h"

/// The server currently accepts no conversations.
struct AiArchiveUnavailable : std::exception {};
/// The learner has not consented to the archive on this device.
struct AiArchiveConsentRequired : std::exception {};
/// The archive was replaced since the learner saw it.
struct AiArchiveChanged : std::exception {};
/// Another device has deleted the archive before everything was restored.
struct AiArchiveDeleted : AiArchiveChanged {};

/// The archive of the learner's conversations on the server, with the synchronization state of this
/// device.
class AiArchiveRepository : public QObject {
    Q_OBJECT
public:
    /// Awaited between two steps. It may wait, or end the operation by an exception.
    using Checkpoint = std::function<Task<>()>;

    explicit AiArchiveRepository(Session &session);

    Task<AiArchiveInfo> info();
    /// Throws if conversations must not be uploaded to this archive.
    void requireScope(const AiArchiveInfo &info) const;
    /// Stores the consent for this device and archive.
    Task<> acceptScope();

    /// Merges remote changes into the local conversations, then uploads local changes. Returns
    /// false if another device has changed the archive meanwhile.
    Task<bool> synchronize(Checkpoint checkpoint = {});
    /// The next synchronization also looks for changes of other devices that may have been missed.
    void checkAgain() { checksAll_ = true; }
    /// The next synchronization merges this conversation with the server's copy.
    void fetchAgain(const QString &key);
    bool mayHaveMissed() const { return list_.mayHaveMissed(); }
    /// The same at the learner's request. If the program ends meanwhile, `resume` continues.
    Task<> backUp(Checkpoint checkpoint = {});
    /// Merges the whole archive into the local conversations. `resume` continues this too.
    Task<> restore(Checkpoint checkpoint = {});
    /// Whether the end of the program has interrupted a transfer.
    static bool isInterrupted(const Session &session);
    Task<> resume(Checkpoint checkpoint);
    /// The number of conversations that were downloaded or uploaded, or needn't be.
    struct Progress {
        int done = 0, total = 0;
    };
    /// Nothing unless a transfer is running, which can take minutes.
    const std::optional<Progress> &transfer() const { return transfer_; }
    /// Lets the next sign-in restore the conversations of this device that are in the archive.
    Task<> restoreNextTime();
    /// The same for what hadn't arrived yet when the learner turned synchronization off.
    Task<> completeNextTime();
    /// Ends a transfer, so that it isn't resumed.
    static Task<> endTransfer(Session &session);
    Task<> remove(QString revision);
    /// Completes when the archive differs from `known`.
    Task<AiArchiveInfo> waitForChange(AiArchiveInfo known, std::stop_token stop);

    /// Whether the archive has some of the local conversations, as far as this device knows.
    bool hasAny() const;
    /// Whether a local conversation isn't in the archive.
    Task<bool> hasMore();
    /// Whether another device has changed the archive since this one last merged it.
    bool isBehind(const QString &revision) const;
    /// Conversations of the archive that are damaged or from a newer version.
    int countUnreadable() const;

signals:
    void transferChanged();

private:
    struct Digest {
        QString body;
        Json about;
        QByteArray value;
    };

    Task<> pass(Checkpoint checkpoint);
    void show(std::optional<Progress> transfer);
    void noteProgress(qsizetype left, qsizetype total);
    std::shared_ptr<void> beginTransfer();
    AiArchiveControllerClient client() const { return session_.api.aiArchiveController(); }
    QString scopeKey() const { return "ai_archive_scope_v2:" + session_.userId; }

    QStringList likelyChanged() const;
    Task<QString> currentGeneration();
    QStringList unread() const;
    Task<> readDigests(bool checksTexts = false);
    bool isKnownThere(const QString &key, const QString &revision) const;
    enum Direction { OnlyDown, BothWays };
    Task<> download(AiArchiveInfo info, Direction direction, Checkpoint checkpoint);
    Task<> receive(QList<AiArchiveSession> some, Checkpoint checkpoint);
    Task<> merge(QList<QByteArray> conversations, QHash<QString, SeenInArchive> seen);
    Task<> noteMerged();
    QStringList unsent() const;
    qsizetype countAll() const;
    Task<> upload(Checkpoint checkpoint);
    struct Arrived {
        QByteArray conversation, digest;
    };
    Task<Arrived> fetch(AiArchiveSession announced, Checkpoint checkpoint);
    Task<QString> uploadId(QString key, QByteArray digest);
    Task<> send(ChatRecord record, Checkpoint checkpoint);

    Session &session_;
    ChatSessionStore &store_;
    ArchiveReceipts receipts_;
    QHash<QString, Digest> digests_;
    ArchiveList list_;
    QHash<QString, AiArchiveSession> arriving_;  // still to be downloaded, by key
    bool checksAll_ = false;
    std::optional<Progress> transfer_;
    // revisions of those that can't be read, by key; they are left unchanged
    QHash<QString, QString> unreadable_;
};
