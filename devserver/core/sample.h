#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Gives an account words and what came of studying them for so many days, up to yesterday. Each
/// time it is the same, counted from today. Whoever has been here for long has left more behind:
/// settings, reports, surveys, a browser extension that asks to be connected.
void addSampleStudy(Database &data, const Json &account, int days);

}  // namespace dev
