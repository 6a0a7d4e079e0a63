#pragma once
#include "devserver/core/call.h"

namespace dev {

// Play the providers of the assistant's models: they refuse what those refuse, take any well-formed
// key, and answer from scripts. A key that holds "wrong", "abroad" or "narrow" is refused as one
// that isn't valid, isn't served there, or may not use the model.
Response askOpenAi(Call &call);
Response askClaude(Call &call);

}  // namespace dev
