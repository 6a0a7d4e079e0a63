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

/// Gives a learner words like those that `from` names as `w`. Those of the same term that the
/// learner has already stay as they are.
void copyWords(const Call &call, const std::string &learnerId, const std::string &from);

/// Words of others that learners put into wordbooks of their own stay there, as words of their own,
/// when they see them no longer.
void keepFiled(const Call &call);

}  // namespace dev
