#pragma once
#include "chat_turn.h"
#include "core/task.h"
#include <stop_token>

class ReplyStreamParser;
class Session;
struct AiRequest;

/// Limits for a question: number of follow-up requests, and total time.
constexpr int maxToolRounds = 30;
constexpr std::chrono::seconds turnDeadline(300);

/// Receives the text of a reply in chunks.
using TextCallback = std::function<void(const QString &)>;

/// Sends questions to a model with the learner's API key.
class ChatEngine : public QObject {
public:
    ChatEngine(Session &session, AiModel model) : model(model), session_(session) {}
    const AiModel model;
    /// Never throws: errors are in the reply. After a cancellation it returns at once with the
    /// partial reply.
    Task<ChatReply> ask(ChatTurnRequest question, TextCallback onText, std::stop_token stop);

private:
    struct Stream;
    Task<ChatReply> listen(
        AiRequest request, std::shared_ptr<ReplyStreamParser> reader, TextCallback onText);
    Task<> read(std::shared_ptr<Stream> stream, TextCallback onText);
    Session &session_;
};
