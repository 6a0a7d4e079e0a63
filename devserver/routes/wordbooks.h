#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The wordbooks that `from` names as `b`, each as the application reads it.
std::vector<Json> wordbooksOf(const Call &call, const std::string &from);
Json wordbookOf(const Call &call, const Json &id);

/// Adds an empty wordbook with the request's name, description, tags and sharing.
Json newWordbook(const Call &call);

}  // namespace dev
