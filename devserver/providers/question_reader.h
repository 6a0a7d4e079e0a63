#pragma once
#include "devserver/providers/model.h"
#include <map>

namespace dev {

/// Reads a question from the messages of a request, which has all of the conversation.
class QuestionReader {
public:
    explicit QuestionReader(Question &question) : question_(question) {}

    void ask(const std::string &text, int attachments = 0);
    void reply(const std::string &text);
    /// Begins a response in the present attempt. Those of an earlier one come without thoughts.
    void think() { isRepeated_ = false; }
    void call(const std::string &id, const ModelCall &call);
    void answer(const std::string &id, const std::string &result);

private:
    Question &question_;
    std::string reply_;  // to the last question, so far
    std::map<std::string, ModelCall> calls_;
    bool isRepeated_ = true, isCalling_ = false;
};

}  // namespace dev
