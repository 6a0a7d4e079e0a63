#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The words that `from` names as `w`, each as the application reads it: `wordsOf(call, "from words
/// w where w.userId = :me")`.
std::vector<Json> wordsOf(const Call &call, const std::string &from);
Json wordOf(const Call &call, const Json &id);

/// One page of them, in the order and from the place that the request names.
Json pageOf(const Call &call, const std::string &from);

/// The same words with the learner's progress, as the quiz asks them.
std::vector<Json> cardsOf(const Call &call, const std::string &from);

/// What was learnt of a word in a subscribed wordbook goes on with the learner's own.
void keepLearnt(const Call &call);

}  // namespace dev
