#pragma once
#include "chat_session_store.h"
#include "core/rows.h"
#include "core/view_model.h"
#include "ui.h"

class AiArchiveRepository;
class AiBackupRepository;
class AiChatSyncController;

/// Conversations about the same kind of thing.
struct ConversationGroup {
    VALUE(ConversationGroup)
    QML_VALUE_TYPE(conversationGroup)
    FIELD(QString, kind);  // as in ChatSessionMeta::scopeKind
    FIELD(int, count) = 0;
    FIELD(bool, current) = false;    // the open conversation is one of them
    FIELD(bool, unsent) = false;     // some have a draft or waiting questions
    FIELD(bool, undecided) = false;  // some have proposed changes that need confirmation
};

struct ConversationsState {
    VALUE(ConversationsState)
    QML_VALUE_TYPE(conversationsState)
    FIELD(QList<ConversationGroup>, groups);
    FIELD(QString, kind);          // of the selected group; empty for none
    FIELD(QString, current);       // key of the open conversation
    FIELD(int, place) = 0;         // its row, or the first one
    FIELD(int, count) = 0;         // of all conversations
    FIELD(bool, syncing) = false;  // more may arrive
    // number of conversations in the backup, if it has more that aren't being restored already
    FIELD(int, backedUp) = 0;
};

/// The learner's conversations, to choose from.
class ConversationsViewModel : public ViewModel {
    VIEW_MODEL(ConversationsState)
    Q_PROPERTY(RowModel *rows READ rows CONSTANT FINAL)
public:
    ConversationsViewModel(Session &session, const QString &current);
    /// Those of the selected group, or of all in a search, the newest first. They keep their places
    /// while more arrive from the archive, so that no press hits another one.
    RowModel *rows() { return &rows_; }
    Q_INVOKABLE void select(const QString &kind);
    Q_INVOKABLE void search(const QString &title);
    /// Called when the learner scrolls.
    Q_INVOKABLE void showArrivals();
    Q_INVOKABLE void rename(const QString &key) { askForTitle(key).detach(); }

private:
    void read();
    Task<> askBackup(AiBackupRepository &backup);
    void show();
    QList<ChatSessionMeta> inPlace() const;
    Task<> askForTitle(QString key);
    ChatSessionStore &store_;
    const AiArchiveRepository &archive_;
    const AiChatSyncController &sync_;
    const Ui &ui_;
    QString sought_;
    int backedUp_ = 0;
    QList<ChatSessionMeta> all_, selected_;
    Rows<ChatSessionMeta> rows_{this, &ChatSessionMeta::key};
};
