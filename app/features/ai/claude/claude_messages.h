#pragma once
#include "features/ai/chat/chat_turn.h"
#include <QSet>

/// Converts a conversation to the format of Anthropic: user and assistant alternate, beginning with
/// the user.
class ClaudeMessages {
public:
    explicit ClaudeMessages(const ChatTurnRequest &question);
    void add(const ChatMessage &row);
    /// Adds the previous responses to the question, each with the results of its tool calls.
    void add(const ChatContinuation &continuation, const QList<ChatMessage> &rowsSince);
    void say(const char *role, Json content) {
        messages_ += Json{{"role", role}, {"content", std::move(content)}};
    }

    /// One entry per message.
    const Json &messages() const { return messages_; }
    /// Merges consecutive messages of a role. The last one is the user's, unless the assistant
    /// continues an unfinished reply.
    Json mergedByRole(bool unfinished) const;

private:
    void addQuestion(const ChatMessage &row);
    void addCalls(const ChatMessage &row);

    const ChatTurnRequest &question_;
    QSet<QString> addedCalls_;  // IDs of tool calls that were already added
    Json messages_ = Json::array();
};

Json textBlock(const QString &text);
