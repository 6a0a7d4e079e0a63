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
    FIELD(int, sync) = 0;             // how far that is: ConversationBackup.Sync
    FIELD(AiBackupInfo, there) = {};  // what lies on the server
    // that is of an earlier kind, and can't be joined with the conversations here
    FIELD(bool, needsRecovery) = false;
};

/// The learner's conversations on the server: kept up by themselves, or sent, brought back and
/// deleted by hand.
class ConversationBackup : public ViewModel {
    VIEW_MODEL(ConversationBackupState)
    Q_PROPERTY(QString description READ description NOTIFY changed FINAL)
public:
    enum Sync { SyncReady, Syncing, SyncDone, SyncFailed, SyncUnavailable, SyncConsentRequired };
    Q_ENUM(Sync)

    explicit ConversationBackup(Session &session);

    /// What lies on the server, in words.
    QString description() const;
    Q_INVOKABLE void setAutoSync(bool on);
    Q_INVOKABLE void syncNow();
    Q_INVOKABLE void backUp();
    Q_INVOKABLE void restore();
    Q_INVOKABLE void deleteBackup();
    /// Puts the backup of an earlier kind where the learner likes.
    Q_INVOKABLE void saveOriginal();

protected:
    Task<> load(Run run) override;

private:
    void read();
    /// Asks first, then does the work, and says what came of it.
    Task<> carryOut(
        struct ConfirmDialogOptions question, std::function<Task<>()> work, QString done);
    Task<> switchOff();
    Task<> sendAll();
    Task<> removeAll(QString revision);
    Task<> bringOriginal(QString revision);
    Task<> keep(QByteArray original);
    void explain(std::exception_ptr failure);

    Session &session_;
    AiArchiveRepository &archive_;
    AiBackupRepository &backup_;
    AiChatSyncController &sync_;
};
