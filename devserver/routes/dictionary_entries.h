#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The dictionary entries `e` that the rest of a query selects, as in responses.
std::vector<Json> entriesOf(const Call &call, const std::string &rest);

}  // namespace dev
