#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The account that is signed in, as the application knows it.
Json accountOf(const Call &call);

/// Adds an account and gives its id. Without a password only another identity opens it; without
/// agreement to the terms it must be asked for.
Json createAccount(Backend &backend, const Json &account);

/// Signs in the account "me" of the call.
Response startSession(Call &call);

/// The address that a request names, without the spaces around it.
std::string emailOf(const Call &call);

/// Refuses a password that the rules don't allow; `field` is its name in the request.
void checkPassword(const std::string &password, const char *field);

/// Refuses a password that is not the account's, if the account has one.
void checkCurrentPassword(const Call &call);

enum class LinkKind { Verify, Reset };
void mailLink(const Call &call, LinkKind kind, const std::string &email);

}  // namespace dev
