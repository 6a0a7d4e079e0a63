#pragma once
#include "chat_turn.h"
#include "core/task.h"
#include <stop_token>

class ReplyStreamParser;
class Session;
struct AiRequest;

/// How often a question may be followed by another request, and how long it may take in all.
constexpr int maxToolRounds = 30;
constexpr std::chrono::seconds turnDeadline(300);

/// Takes the reply's text piece by piece.
using TextCallback = std::function<void(const QString &)>;

/// Asks one model with the learner's own key.
class ChatEngine : public QObject {
public:
    ChatEngine(Session &session, AiModel model) : model(model), session_(session) {}
    const AiModel model;
    /// Never fails: a reply tells its `error`. One that was stopped has none; it ends at once with
    /// what has come.
    Task<ChatReply> ask(ChatTurnRequest question, TextCallback hear, std::stop_token stop);

private:
    struct Stream;
    Task<ChatReply> listen(
        AiRequest request, std::shared_ptr<ReplyStreamParser> reader, TextCallback hear);
    Task<> read(std::shared_ptr<Stream> stream, TextCallback hear);
    Session &session_;
};
