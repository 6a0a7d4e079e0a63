#pragma once
#include "chat_engine.h"

/// Asks the chosen model, as `ChatEngine::ask` does.
using AskModel = std::function<Task<ChatReply>(
    ChatTurnRequest question, TextCallback hear, std::stop_token stop)>;

/// Names conversations after their first question and answer.
class ChatTitleGenerator : public QObject {
public:
    /// Nothing when no title comes within 20 seconds. Never fails.
    Task<std::optional<QString>> generate(
        AskModel ask, ChatMessage question, ChatMessage reply, QString language);
    void cancelAll() {
        static_cast<std::stop_source &>(running_) = (running_.request_stop(), std::stop_source());
    }

private:
    ScopedStopSource running_;
};

/// One short line without marks around it, if there is any.
std::optional<QString> normalizeChatTitle(const QString &answer);
