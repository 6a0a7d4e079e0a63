#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Unlocks all achievements that were reached.
void unlockAchievements(Call &call);

}  // namespace dev
