#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Remembers the days since the last rating on which there was nothing to study. To be called
/// before anything changes what there is to study: each day is judged once, as it was.
void noteRestDays(const Call &call);

/// Number of consecutive study days up to today with a rating `r` that matches `condition`.
/// Days of rest in between aren't counted.
int runOfDays(const Call &call, const std::string &condition);

}  // namespace dev
