#pragma once
#include "chat_turn.h"
#include <QSet>

/// Puts a conversation into the form of Anthropic: learner and model take turns, and the learner
/// begins.
class ClaudeMessages {
public:
    explicit ClaudeMessages(const ChatTurnRequest &question);
    void add(const ChatMessage &row);
    /// The earlier responses to the question, each with the results of its calls.
    void add(const ChatContinuation &continuation, const QList<ChatMessage> &rowsSince);
    void say(const char *role, Json content) {
        said_ += Json{{"role", role}, {"content", std::move(content)}};
    }

    /// One message for each row.
    const Json &said() const { return said_; }
    /// As it is sent. The learner has the last word, unless the model has yet to finish.
    Json inTurns(bool unfinished) const;

private:
    void addQuestion(const ChatMessage &row);
    void addCalls(const ChatMessage &row);

    const ChatTurnRequest &question_;
    QSet<QString> told_;  // calls: each stands there once
    Json said_ = Json::array();
};

Json textBlock(const QString &text);
