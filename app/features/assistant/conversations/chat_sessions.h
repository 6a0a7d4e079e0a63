#pragma once
#include "chat_session_store.h"
#include "core/view_model.h"
#include "ui.h"

struct ChatSessionsState {
    VALUE(ChatSessionsState)
    QML_VALUE_TYPE(chatSessionsState)
    FIELD(QList<ChatSessionMeta>, sessions);  // the newest first
};

/// The learner's conversations, to choose from.
class ChatSessions : public ViewModel {
    VIEW_MODEL(ChatSessionsState)
public:
    explicit ChatSessions(Session &session);
    Q_INVOKABLE void rename(const QString &key) { askForTitle(key).start(); }

private:
    Task<> askForTitle(QString key);
    ChatSessionStore &store_;
    const Ui &ui_;
};
