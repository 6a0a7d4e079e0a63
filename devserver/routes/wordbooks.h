#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The wordbooks `b` selected by `from`, as in responses.
std::vector<Json> wordbooksOf(const Call &call, const std::string &from);
Json wordbookOf(const Call &call, const Json &id);

/// Creates an empty wordbook from the parameters of the request.
Json newWordbook(const Call &call);

}  // namespace dev
