#pragma once
#include "conversation.h"

/// The conversations that somebody looks at or that go on by themselves. Each is here once, whoever
/// shows it.
class OpenConversations : public QObject {
    Q_OBJECT
public:
    explicit OpenConversations(Session &session);

    /// What a kept conversation is about. One that is open knows more: the card of a quiz, say.
    ChatScope scopeOf(const ChatSessionMeta &meta) const;
    std::shared_ptr<Conversation> at(const ChatScope &scope, const QString &key);
    bool areBusy() const;

signals:
    /// The learner has asked something in one of them.
    void asked();
    void progressed();

private:
    Session &session_;
    std::vector<std::shared_ptr<Conversation>> all_;
};
