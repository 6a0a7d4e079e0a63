/*
 * Signs learners in with an Apple or Google identity and links such an identity to an existing
 * account. Both ways look up the token with `identity` and merge the subject and address it yields
 * into `call.values` for the SQL that follows. The subject decides which account belongs to an
 * identity. The provider becomes part of a column name, such as `appleSubject`, so it must come
 * from the constants in the routes, never from a request.
 */
#include "devserver/routes/account.h"
#include "devserver/routes/routes.h"

namespace dev {

/// Emulates Apple and Google: a token is valid if a test has added it to the table identityTokens.
static Json identity(
    const Call &call, const std::string &provider, const std::string &token, int refusal) {
    const auto found = call.backend.data.rows(
        "select subject, email from identityTokens where provider = :provider and token = :token",
        {{"provider", provider}, {"token", token}});
    const bool apple = provider == "apple";
    if (found.empty())
        throw HttpError{refusal, apple ? "INVALID_APPLE_TOKEN" : "INVALID_GOOGLE_TOKEN",
            "This authorisation is not valid."};
    return found[0];
}

/// Signs in the account linked to an identity, or creates one, which must still agree to the terms.
static Response signIn(Call &call, const std::string &provider, const char *token) {
    call.values.update(identity(call, provider, call.text(token), 401));
    auto account = call.row("select id from accounts where " + provider + "Subject = :subject");
    if (account.is_null()) {
        // An account with the same address isn't linked by itself: that takes `link`, which checks
        // the password.
        if (call.has("select 1 from accounts where email = :email"))
            throw HttpError{409, "EMAIL_TAKEN", "This address has an account."};
        call.values["me"] = createAccount(call.backend, {{"email", call.text("email")}});
        // Needs `me` from the line before. `returning id` gives `account` the same form as the
        // query for an existing one.
        account = call.row("update accounts set emailVerifiedAt = now(), " + provider +
            "Subject = :subject where id = :me returning id");
    }
    call.values["me"] = account["id"];
    return startSession(call);
}

static Response link(Call &call, const std::string &provider, const char *token) {
    checkCurrentPassword(call);
    call.values.update(identity(call, provider, call.text(token), 400));
    // Leaves out the learner's own account, so linking the same identity again passes.
    if (call.has("select 1 from accounts where " + provider + "Subject = :subject and id <> :me"))
        throw HttpError{409, provider == "apple" ? "APPLE_ACCOUNT_IN_USE" : "GOOGLE_ACCOUNT_IN_USE",
            "Another account is linked to it."};
    // Replaces an identity of this provider linked before. Of the new one, only the subject is
    // stored, not the address.
    call.run("update accounts set " + provider + "Subject = :subject where id = :me");
    return accountOf(call);
}

std::vector<Route> socialRoutes() {
    return {
        {"POST", "/v1/auth/apple/signin",
            [](Call &call) { return signIn(call, "apple", "identityToken"); }, true},
        {"POST", "/v1/auth/google/signin",
            [](Call &call) { return signIn(call, "google", "idToken"); }, true},
        {"POST", "/v1/profile/apple-link",
            [](Call &call) { return link(call, "apple", "identityToken"); }},
        {"POST", "/v1/profile/google-link",
            [](Call &call) { return link(call, "google", "idToken"); }},
    };
}

}  // namespace dev
