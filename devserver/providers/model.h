#pragma once
#include "devserver/core/call.h"

namespace dev {

/// What a model is asked, whichever provider runs it.
struct Question {
    std::string instructions, text;     // the text is what the learner wrote last
    Json results = Json::array();       // of the calls since then: {"name", "input", "result"}
    int rounds = 0;                     // how often something was called since then
    std::vector<std::string> tools;     // that may be called
    bool searches = false;              // the web
    int attachments = 0;
};

struct ModelCall {
    std::string name;
    Json input;
};

/// What the model answers. A passage of its text that comes from the web ends with its source: "… [[https://example.org/|Title]]".
struct ModelReply {
    enum Ending { Whole, TooLong, Declined, BrokenOff, Overloaded };

    std::string text = {};
    std::vector<ModelCall> calls = {};
    Ending ending = Whole;
    std::chrono::milliseconds pause{};  // before each piece
    std::string recorded = {};          // a stream of data/streams to be sent instead
    std::string refusal = {};           // "busy", "overloaded" or "credit": there is no reply at all
};

/// Answers from the scripts.
ModelReply replyTo(const Question &question);
/// Does what the question orders line by line, as "/call search_words {"query": "猫"}". Nothing when it orders nothing.
std::optional<ModelReply> replyAsOrdered(const Question &question);

/// A text in the pieces in which it is written, no character cut.
std::vector<std::string> inPieces(const std::string &text);
/// A passage of a text with its source, or without.
struct Passage { std::string text, url, title; };
std::vector<Passage> passagesOf(const std::string &text);

/// The recorded stream of that name.
Answer recorded(const std::string &name, std::chrono::milliseconds pause);
std::string newName(const char *kind);
inline bool holds(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

}
