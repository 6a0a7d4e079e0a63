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

/// Copies the words that `from` names as `w` to a learner, except for terms that they already have.
void copyWords(const Call &call, const std::string &learnerId, const std::string &from);

/// Copies words of others that are in a learner's own wordbooks but no longer visible to them. Call
/// it after every change that may hide words.
void keepFiledWords(const Call &call);

}  // namespace dev
