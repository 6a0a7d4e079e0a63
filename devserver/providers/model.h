#pragma once
#include "devserver/core/call.h"

namespace dev {

/// What a model is asked, whichever provider runs it.
struct Question {
    std::string instructions, text;  // the text is what the learner wrote last
    std::string before = {};         // what the model said before that
    // of the calls since then: {"name", "input", "result"}, the last one last
    Json results = Json::array();
    int rounds = 0;                  // how often something was called since then
    std::vector<std::string> tools;  // that may be called
    bool searches = false;           // the web
    bool wantsTerms = false;         // the corrected words of a scanned text, as JSON
    int attachments = 0;             // photos and PDFs
};

struct ModelCall {
    std::string name;
    Json input;
};

/// What the model answers. A passage of its text that comes from the web ends with its source: "…
/// [[https://example.org/|Title]]".
struct ModelReply {
    enum Ending { Whole, TooLong, Declined, BrokenOff, Overloaded };

    std::string text = {};
    std::vector<ModelCall> calls = {};
    Ending ending = Whole;
    std::chrono::milliseconds pause{};  // before each piece
    std::string recorded = {};          // a stream of data/streams to be sent instead
    // "busy", "overloaded" or "credit": there is no reply at all
    std::string refusal = {};
};

ModelReply replyTo(const Question &question);

// Each of these gives nothing when the question isn't for it. The first that answers is taken.

/// Does what the question orders line by line, as "/call search_words {"query": "猫"}".
std::optional<ModelReply> replyAsOrdered(const Question &question);
/// Looks up the learner's words, the dictionary or the web, and tells what was found.
std::optional<ModelReply> replyFromTools(const Question &question);
/// Knows the texts of data/answers by heart.
std::optional<ModelReply> replyByHeart(const Question &question);

inline bool holds(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}
inline bool inKorean(const Question &question) {
    return holds(question.instructions, "Reply in Korean");
}

/// A text in the pieces in which it is written, no character cut.
std::vector<std::string> inPieces(const std::string &text);
/// A passage of a text with its source, or without.
struct Passage {
    std::string text, url, title;
};
std::vector<Passage> passagesOf(const std::string &text);

/// The recorded stream of that name.
Response recorded(const std::string &name, std::chrono::milliseconds pause);
/// The reply as the request wants it, whole or as a stream, in the words of the provider's
/// `Writer`.
template <class Writer>
Response sent(const Call &call, const Json &body, ModelReply reply) {
    if (reply.pause.count() == 0) reply.pause = call.backend.options.writingPause;
    if (!reply.recorded.empty()) return recorded(reply.recorded, reply.pause);
    Writer writer(body, reply);
    if (!body.value("stream", false)) return writer.whole();
    Response answer = writer.written();
    answer.dropsConnection = reply.ending == ModelReply::BrokenOff;
    return answer;
}
std::string newName(const char *kind);

}  // namespace dev
