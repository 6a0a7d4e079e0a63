#pragma once
#include "conversation.h"
#include "core/waiting.h"

/// The conversations that are displayed or still running, with a single object for each.
class OpenConversations : public QObject {
    Q_OBJECT
public:
    explicit OpenConversations(Session &session);

    /// The scope of a stored conversation. An open one may know more, such as the quiz card.
    ChatScope scopeOf(const ChatSessionMeta &meta) const;
    std::shared_ptr<Conversation> at(const ChatScope &scope, const QString &key);
    bool isAnyBusy() const;
    /// Stops all replies, and waits until the confirmed changes have been applied.
    Task<> finish();
    /// Conversations aren't merged while the assistant uses them.
    Task<> idle() {
        return until(*this, &OpenConversations::progressed, [this] { return !isAnyBusy(); });
    }

signals:
    /// A question was sent in one of them.
    void asked(const QString &sessionKey);
    void progressed();

private:
    Session &session_;
    std::vector<std::shared_ptr<Conversation>> all_;
};
