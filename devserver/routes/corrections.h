#pragma once
#include "devserver/core/call.h"

namespace dev {

// What was learnt of a word follows its corrections, unless the learner has learnt the new term
// too: then both stay as they are. So nothing is lost, and a correction can be taken back.

/// To be called when the learner studies the word `id`.
void noteTeacher(const Call &call, const Json &id);

/// To be called before the word `id` of the request is corrected, since other words that taught its
/// term may be gone.
void noteTeachers(const Call &call);

/// Lets copies, and what was learnt, follow the word `id`, or the words of the wordbook `id`. To be
/// called when it has changed, or others may see it that didn't before, or don't any more.
void spreadCorrections(const Call &call, const Json &id);

/// The learner has corrected the own word `id` of the request to a term that they have learnt from
/// another word: the more reviewed one is shown, and the other one takes its place.
void showBetterLearnt(const Call &call, const Json &formerTerm);

}  // namespace dev
