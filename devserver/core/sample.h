#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Gives an account words and the results of studying them for a number of days, up to yesterday.
/// Deterministic, relative to today. Older accounts also have settings, reports, surveys and a
/// pending request of a browser extension.
void addSampleStudy(Database &data, const Json &account, int days);

}  // namespace dev
