/*
 * Folds the messages of a conversation, fed in order, into one question. Each new question moves
 * the one before it, with the reply gathered since, to the earlier ones and starts without
 * results. Calls are kept by ID, so a call has to be read before its answer.
 */
#include "devserver/providers/question_reader.h"

namespace dev {

void QuestionReader::ask(const std::string &text, int attachments) {
    if (!question_.text.empty() || !reply_.empty())
        question_.earlier.push_back({question_.text, std::exchange(reply_, {})});
    question_.text = text;
    question_.attachments = attachments;
    question_.results = Json::array();
    question_.rounds = 0;
    isRepeated_ = true;
}

void QuestionReader::reply(const std::string &text) {
    reply_ += (reply_.empty() ? "" : "\n\n") + text;
}

void QuestionReader::call(const std::string &id, const ModelCall &call) {
    calls_[id] = call;
    isCalling_ = true;
}

/// What an earlier attempt has found still holds, but what has failed there is looked up again.
void QuestionReader::answer(const std::string &id, const std::string &result) {
    const Json found = Json::parse(result, nullptr, false);
    if (isRepeated_ && found.is_object() && found.contains("error")) return;
    const ModelCall &call = calls_.at(id);
    question_.results.push_back({{"name", call.name}, {"input", call.input}, {"result", result}});
    // Calls made together are one round: the first result kept after them adds 1, the others 0.
    question_.rounds += std::exchange(isCalling_, false);
}

}  // namespace dev
