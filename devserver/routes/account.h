#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The signed-in account, as in responses.
Json accountOf(const Call &call);

/// Creates an account and returns its ID. Without a password, only a linked identity can sign in.
/// Without agreement to the terms, the application asks for it.
Json createAccount(Backend &backend, const Json &account);

/// Creates a session for the account "me".
Response startSession(Call &call);

/// The trimmed email address of a request.
std::string emailOf(const Call &call);

/// Throws if the password violates the rules. `field` is its name in the request.
void checkPassword(const std::string &password, const char *field);

/// Throws if this isn't the account's password. Accounts without one accept anything.
void checkCurrentPassword(const Call &call);

enum class LinkKind { Verify, Reset };
void mailLink(const Call &call, LinkKind kind, const std::string &email);

}  // namespace dev
