#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Puts the dictionary's meaning before one that somebody else has written in another language, or
/// in place of one that they took from the dictionary.
void translate(const Call &call, Json &word);

/// The meaning of a new word. Learners of both languages may see it, so one that was taken from the
/// dictionary is kept in both. A Korean one may arrive after a change of language, but who writes
/// English in Korean wants that.
Json newMeanings(const Call &call);

/// The word `id` as its owner sees it, by language.
Json shownWord(const Call &call);

/// The meanings of the word `id` in both languages, after this request has changed the rest of it;
/// null if its text stayed the same. Whoever writes one keeps the other, unless a single text
/// serves both, or the other one is the dictionary's and doesn't fit any more. A changed copy is
/// the learner's own, and keeps what they were shown.
Json changedMeanings(const Call &call, const Json &former);

}  // namespace dev
