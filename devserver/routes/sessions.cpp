/*
 * Signs learners in and out and renews their sessions, with tokens kept in two cookies. The
 * database gets only hashes of the tokens, so renewal and sign-out hash the cookie again to find
 * the session. `newSecrets` makes a pair of tokens, puts their hashes and lifetimes into
 * `call.values` for the SQL that follows, and returns the cookies. `startSession` inserts a
 * session with them and relies on `me` being set, while `renew` overwrites the existing one.
 */
#include "devserver/core/secrets.h"
#include "devserver/routes/account.h"
#include "devserver/routes/routes.h"

namespace dev {

static std::string cookie(const std::string &name, const std::string &value, const char *path,
    std::chrono::seconds lifetime) {
    return name + "=" + value + "; Path=" + path + "; Max-Age=" + std::to_string(lifetime.count()) +
        "; HttpOnly; SameSite=Lax";
}

/// The access cookie is sent with every request and expires soon. The refresh cookie renews both.
/// It can be used once, and again if the answer was lost.
static Headers cookies(
    const std::string &access, const std::string &refresh, const Options &lifetimes) {
    return {{"Set-Cookie", cookie("access", access, "/", lifetimes.accessLifetime)},
        {"Set-Cookie", cookie("refresh", refresh, "/v1/auth", lifetimes.refreshLifetime)}};
}

// Zero lifetimes give Max-Age=0, on which a browser drops a cookie. This goes through `cookies`
// because only a cookie of the same name and path is replaced.
static Headers noCookies() {
    return cookies("", "", {.accessLifetime = {}, .refreshLifetime = {}});
}

/// Adds new tokens to `values`, for storing their hashes.
static Headers newSecrets(Call &call) {
    const auto access = newToken(), refresh = newToken();
    const auto &lifetimes = call.backend.options;
    call.values.update({{"accessHash", hashOf(access)},
        {"accessLifetime", lifetimes.accessLifetime.count()}, {"refreshHash", hashOf(refresh)},
        {"refreshLifetime", lifetimes.refreshLifetime.count()}});
    return cookies(access, refresh, lifetimes);
}

Response startSession(Call &call) {
    const auto headers = newSecrets(call);
    call.run(R"(insert into sessions (accountId, accessHash, accessUntil, refreshHash, refreshUntil)
                values (:me, :accessHash, now(:accessLifetime), :refreshHash, now(:refreshLifetime)))");
    Response answer = accountOf(call);
    answer.headers = headers;
    return answer;
}

static Response signIn(Call &call) {
    call.values["email"] = emailOf(call);
    const auto account =
        call.row("select id, passwordHash, emailVerifiedAt from accounts where email = :email");
    // An unknown address, an account without a password and a wrong password get the same answer.
    // The null checks come first, as there is no hash to compare otherwise.
    if (account.is_null() || account["passwordHash"].is_null() ||
        !isPassword(call.text("password"), account["passwordHash"]))
        throw HttpError{401, "INVALID_CREDENTIALS", "The e-mail address or the password is wrong."};
    if (account["emailVerifiedAt"].is_null())
        throw HttpError{403, "EMAIL_NOT_VERIFIED", "Open the link in the verification mail first."};

    call.values["me"] = account["id"];
    return startSession(call);
}

static Response renew(Call &call) {
    call.values["spent"] = hashOf(call.request.cookie("refresh"));
    Response answer;
    answer.headers = newSecrets(call);
    // After R1 was exchanged for R2, the row holds R2's hash as `refreshHash` and R1's as
    // `spentHash`. If R1 comes again, it still matches and R3 replaces R2; once R2 is used, R1
    // stops working.
    const auto session = call.row(R"(
        update sessions set accessHash = :accessHash, accessUntil = now(:accessLifetime),
                            refreshHash = :refreshHash, refreshUntil = now(:refreshLifetime), spentHash = :spent
        where :spent in (refreshHash, spentHash) and (refreshUntil > now() or accountId is null)
        returning accountId)");
    if (session.is_null()) throw HttpError{401, "SESSION_EXPIRED", "Sign in again."};
    // The query lets sessions without an account through even when expired, so that the client
    // learns of the deletion instead.
    if (session["accountId"].is_null())
        throw HttpError{401, "ACCOUNT_DELETED", "The account was deleted."};
    return answer;
}

static Response signOut(Call &call) {
    call.values.update({{"access", hashOf(call.request.cookie("access"))},
        {"refresh", hashOf(call.request.cookie("refresh"))}});
    // Either cookie is enough, and `spentHash` covers a client that missed the answer to its last
    // renewal.
    call.run(
        "delete from sessions where accessHash = :access or :refresh in (refreshHash, spentHash)");
    Response answer;
    answer.headers = noCookies();
    return answer;
}

std::vector<Route> sessionRoutes() {
    return {
        {"GET", "/v1/auth/me", [](Call &call) { return accountOf(call); }},
        {"POST", "/v1/auth/login", signIn, true},
        {"POST", "/v1/auth/refresh", renew, true},
        {"POST", "/v1/auth/logout", signOut, true},
    };
}

}  // namespace dev
