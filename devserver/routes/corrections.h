#pragma once
#include "devserver/core/call.h"

namespace dev {

/// What was learnt of a word stays with it when its term or reading is corrected. If the learner
/// `learnerId` has learnt both, the more reviewed one counts.
void moveHistory(
    const Call &call, const Json &learnerId, const Json &formerTerm, const Json &correctedTerm);

/// Lets copies, and what others have learnt, follow corrected words. To be called whenever a word
/// has changed, or somebody may see one that they didn't see before: only then it follows.
void spreadCorrections(const Call &call);

}  // namespace dev
