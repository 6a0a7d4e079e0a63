#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The wordbooks `b` selected by `from`, as in responses.
std::vector<Json> wordbooksOf(const Call &call, const std::string &from);
Json wordbookOf(const Call &call, const Json &id);

/// Creates an empty wordbook from the parameters of the request.
Json newWordbook(const Call &call);

/// Adds the words `w` selected by `from` to the learner's wordbook `id`, and returns how many are
/// new there. A wordbook holds words of its owner only: those of others are copied, since they may
/// change or go.
size_t fill(const Call &call, const Json &id, const std::string &from);

}  // namespace dev
