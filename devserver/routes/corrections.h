#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Lets copies that their learners haven't changed, and what was learnt, follow the word `id`, or
/// the words of the wordbook `id`. To be called when it has changed, or others may see it that
/// didn't before.
void followCorrections(const Call &call, const Json &id);

/// Lets what the learner has learnt of the own word `id` follow its correction, although somebody
/// else's word may still have the former term: that of the teacher whose slip it was. Unless the
/// learner has studied the corrected term, too.
void keepOwnHistory(const Call &call, const Json &id, const Json &formerTerm);

}  // namespace dev
