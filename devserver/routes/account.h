#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The account that is signed in, as the application knows it.
Json accountOf(const Call &call);

/// The address that a request names, without the spaces around it.
std::string emailOf(const Call &call);

/// Refuses a password that the rules don't allow; `field` is its name in the request.
void checkPassword(const std::string &password, const char *field);

/// Refuses a password that is not the account's, if the account has one.
void checkCurrentPassword(const Call &call);

enum class LinkKind { Verify, Reset };
void mailLink(const Call &call, LinkKind kind, const std::string &email);

}
