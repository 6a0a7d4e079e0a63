#pragma once
#include "core/scoped_stop_source.h"
#include "features/ai/chat/chat_engine.h"

/// Sends a request to the selected model, see `ChatEngine::ask`.
using AskModel = std::function<Task<ChatReply>(
    ChatTurnRequest question, TextCallback onText, std::stop_token stop)>;

/// Generates titles from the first question and reply.
class ChatTitleGenerator : public QObject {
public:
    /// Never throws. Returns nothing after 20 seconds.
    Task<std::optional<QString>> generate(
        AskModel ask, ChatMessage question, ChatMessage reply, QString language);
    void cancelAll() { running_ = std::make_unique<ScopedStopSource>(); }

private:
    std::unique_ptr<ScopedStopSource> running_ = std::make_unique<ScopedStopSource>();
};

/// A single short line without quotation marks or markup, if there is any text.
std::optional<QString> normalizeChatTitle(const QString &answer);
