#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Lets copies that their learners haven't changed follow the word `id`, or the words of the
/// wordbook `id`. To be called when it has changed, or others may see it that didn't before.
void followCorrections(const Call &call, const Json &id);

}  // namespace dev
