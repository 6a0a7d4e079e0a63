#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Gives an account words and what came of studying them for so many days, up to yesterday. Each time it is the same, counted from today.
void addSampleStudy(Database &data, const Json &account, int days);

/// Adds what else somebody leaves behind who has been here for long: a profile, settings, reports, surveys, a browser extension that asks to be connected.
void addSampleTraces(Database &data, const Json &account);

}
