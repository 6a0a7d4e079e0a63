#pragma once
#include "devserver/core/call.h"

namespace dev {

struct ModelCall {
    std::string name;
    Json input;
};

/// An earlier message of the learner. What became of proposed changes is a part of the reply.
struct Exchange {
    std::string question, reply;
};

/// A request to a model, independent of the provider.
struct Question {
    std::string instructions, text;  // `text` is the last message of the learner
    std::vector<Exchange> earlier = {};
    // tool calls since then, in order: {"name", "input", "result"}
    Json results = Json::array();
    int rounds = 0;                  // number of rounds of tool calls since then
    std::vector<std::string> tools;  // available tools
    bool searches = false;           // web search is enabled
    bool wantsTerms = false;         // expects the corrected words of a scan, as JSON
    int attachments = 0;             // number of images and PDFs
    const Call *call = nullptr;      // what the model knows of words is in the dictionary
};

/// The reply of a model. A passage from the web ends with its source: "…
/// [[https://example.org/|Title]]".
struct ModelReply {
    enum Ending { Whole, TooLong, Declined, BrokenOff, Overloaded };

    std::string text = {};
    std::vector<ModelCall> calls = {};
    Ending ending = Whole;
    std::chrono::milliseconds pause{};  // before each chunk
    // name of a recorded stream in data/streams, which is sent instead
    std::string recorded = {};
    // "busy", "overloaded", "credit" or "blind": an error instead of a reply
    std::string refusal = {};
};

ModelReply replyTo(const Question &question);

// These return nothing if they don't apply. The first reply is used.

/// Executes commands in the question, line by line, such as "/call search_words {"query": "猫"}".
std::optional<ModelReply> replyToCommands(const Question &question);
/// Calls tools for words, the dictionary or the web, and summarizes the results.
std::optional<ModelReply> replyFromTools(const Question &question);
/// Returns a text of data/answers.
std::optional<ModelReply> cannedReply(const Question &question);

inline bool holds(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}
inline bool inKorean(const Question &question) {
    return holds(question.instructions, "Reply in Korean");
}

/// Splits a text into chunks for streaming, between characters.
std::vector<std::string> inPieces(const std::string &text);
/// A passage with an optional source.
struct Passage {
    std::string text, url, title;
};
std::vector<Passage> passagesOf(const std::string &text);

/// A recorded stream.
Response recorded(const std::string &name, std::chrono::milliseconds pause);
/// Converts a reply to the provider's format with its `Writer`, either complete or as a stream.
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
