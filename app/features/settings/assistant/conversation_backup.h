#pragma once
#include "core/view_model.h"
#include "data/api/ai_archive_api.h"

class AiArchiveRepository;
class AiBackupRepository;
class AiChatSyncController;
class Session;

struct ConversationBackupState {
    VALUE(ConversationBackupState)
    QML_VALUE_TYPE(conversationBackupState)
    FIELD(bool, autoSync) = false;
    FIELD(int, sync) = 0;             // a `ChatSync`
    FIELD(AiBackupInfo, there) = {};  // backup on the server
    // its format is obsolete, and it can't be merged with the local conversations
    FIELD(bool, needsRecovery) = false;
    // a manual backup or restore is running, perhaps since an earlier start
    FIELD(bool, transferring) = false;
    FIELD(int, done) = 0;  // conversations of `total`
    FIELD(int, total) = 0;
};

/// Backup of conversations on the server: automatic synchronization, or manual upload, restore and
/// deletion. Continues if the page is closed.
class ConversationBackup : public ViewModel {
    VIEW_MODEL(ConversationBackupState)
    Q_PROPERTY(QString description READ description NOTIFY changed FINAL)
    Q_PROPERTY(QString syncText READ syncText NOTIFY changed FINAL)
public:
    explicit ConversationBackup(Session &session);

    /// Describes the backup on the server.
    QString description() const;
    /// Describes the state of the synchronization.
    QString syncText() const;
    Q_INVOKABLE void setAutoSync(bool on);
    Q_INVOKABLE void syncNow() { syncAndTell().detach(); }
    Q_INVOKABLE void backUp();
    Q_INVOKABLE void restore();
    Q_INVOKABLE void deleteBackup();
    /// Saves a backup in the obsolete format as a file.
    Q_INVOKABLE void saveOriginal();

protected:
    Task<> load(Run run) override;

private:
    void read();
    /// Runs an operation after confirmation, and shows its result.
    Task<> confirmAndRun(
        struct ConfirmDialogOptions question, std::function<Task<>()> work, QString done);
    Task<> switchOff();
    Task<> syncAndTell();
    Task<> sendAll();
    Task<> restoreAll(AiBackupInfo seen);
    Task<> removeAll(int agreed);
    Task<> removeLatest(int agreed);
    Task<> downloadOriginal(QString revision);
    Task<> saveAsFile(QByteArray original);
    bool hasOnlyCopies(const AiBackupInfo &there) const;
    void explain(std::exception_ptr failure);

    Session &session_;
    AiArchiveRepository &archive_;
    AiBackupRepository &backup_;
    AiChatSyncController &sync_;
};
