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

/// Copies the words `w` selected by `from` to a learner, except for existing terms.
void copyWords(const Call &call, const std::string &learnerId, const std::string &from);

/// Copies words of others that are in a learner's wordbooks but no longer accessible. Must be
/// called after every change that may hide words.
void keepFiledWords(const Call &call);
/// Moves progress, ratings, decks and wordbook entries to the word that a learner sees now for the
/// same term. Must be called after every change that may show another one.
void followSeenWords(const Call &call);
/// Clients may still have the ID of a word that another one with the same term has replaced
/// meanwhile. Replaces it in the request's value of this name.
void takeSeenWord(Call &call, const std::string &name);

}  // namespace dev
