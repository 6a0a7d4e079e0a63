#pragma once
#include "devserver/core/call.h"

namespace dev {

// Emulate the providers of language models: they validate requests like the originals, accept any
// well-formed key, and reply from scripts. Keys that contain "wrong", "abroad" or "narrow" are
// rejected: as invalid, by region, or for lack of access to the model.
Response askOpenAi(Call &call);
Response askClaude(Call &call);

}  // namespace dev
