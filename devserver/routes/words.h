#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The words `w` selected by `from`, as in responses: `wordsOf(call, "from words w where w.userId =
/// :me")`.
std::vector<Json> wordsOf(const Call &call, const std::string &from);
Json wordOf(const Call &call, const Json &id);

/// A page of them, by the sorting and offset of the request.
Json pageOf(const Call &call, const std::string &from);

/// The same words with the learner's progress, for the quiz.
std::vector<Json> cardsOf(const Call &call, const std::string &from);

/// Replaces the request's word ID of this name by that of the learner's own word of the same term.
/// Without one, it stays if a subscribed wordbook has the word, and else stands for the term:
/// clients may have it from a wordbook that is gone. Throws a 404 if there is none.
void takeSeenWord(Call &call, const std::string &name);

}  // namespace dev
