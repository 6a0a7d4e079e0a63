#pragma once
#include "ai_error.h"
#include "sse_decoder.h"

/// Assembles a reply from the events of its stream. Each provider has a subclass.
class ReplyStreamParser {
public:
    ReplyStreamParser(AiProvider from, const ChatTurnRequest &question);
    virtual ~ReplyStreamParser() = default;

    /// Processes an event. Ignores events after the end of the reply.
    void take(const SseEvent &event);
    void fail(AiError error);
    bool ended() const { return ended_; }
    const ChatReply &reply() const { return reply_; }

protected:
    /// May throw if the event is malformed.
    virtual void read(const std::string &type, const Json &data) = 0;
    void say(const std::string &text);
    /// Separates the following text by a new paragraph, for example after a search.
    void startParagraph() { startsParagraph_ = !reply_.text.isEmpty(); }
    /// `input` isn't an object if it could not be parsed.
    void call(const Json &id, const Json &name, const Json &input);
    /// The reply is complete. `response` must be sent back with the next request.
    void end(bool cut, Json response);

    const bool searchesWeb_;
    const ChatContinuation before_;  // previous responses to the same question
    ChatReply reply_;

private:
    const QList<ChatToolDef> tools_;
    bool startsParagraph_ = false, ended_ = false;
};
