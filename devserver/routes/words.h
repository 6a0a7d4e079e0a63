#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The words `w` selected by `from`, as in responses: `wordsOf(call, "from words w where w.userId =
/// :me")`.
std::vector<Json> wordsOf(const Call &call, const std::string &from);
Json wordOf(const Call &call, const Json &id);

/// A page of them, by the sorting and offset of the request.
Json pageOf(const Call &call, const std::string &from);

/// SQL for the word that the learner means by the ID `id`: the own one of the same term, or else
/// this one if a subscribed wordbook has it, or else any of the term, since clients may have the ID
/// from a wordbook that is gone.
std::string wordMeantSql(const std::string &id);
/// Replaces the request's word ID of this name by that of the word it means, or throws a 404.
void takeSeenWord(Call &call, const std::string &name);

}  // namespace dev
