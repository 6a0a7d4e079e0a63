#pragma once
#include "ai_error.h"
#include "sse_decoder.h"

/// Puts a reply together from the events of its stream. Each provider has its own.
class ReplyStreamParser {
public:
    ReplyStreamParser(AiProvider from, const ChatTurnRequest &question);
    virtual ~ReplyStreamParser() = default;

    /// Adds what an event tells. What comes after the end of the reply counts no more.
    void take(const SseEvent &event);
    void fail(AiError error);
    bool ended() const { return ended_; }
    const ChatReply &reply() const { return reply_; }

protected:
    /// May throw when the event isn't made as it should be.
    virtual void read(const std::string &type, const Json &data) = 0;
    void say(const std::string &text);
    /// What is said next begins a new paragraph: something else came in between, such as a search.
    void breakText() { broken_ = !reply_.text.isEmpty(); }
    /// The input is an object, or anything else when it can't be read.
    void call(const Json &id, const Json &name, const Json &input);
    /// The reply is whole. `response` goes back to the provider with the next request.
    void end(bool cut, Json response);

    const bool searchesWeb_;
    const ChatContinuation before_;  // earlier responses to the same question
    ChatReply reply_;

private:
    const QList<ChatToolDef> tools_;
    bool broken_ = false, ended_ = false;
};
