#include "devserver/core/secrets.h"
#include "devserver/routes/account.h"
#include "devserver/routes/routes.h"
#include <QString>

namespace dev {

static Response page(const std::string &title, const std::string &content, int status = 200) {
    return {status,
        "<!doctype html><meta charset=utf-8><title>Quelta</title><style>body{font:18px "
        "sans-serif;max-width:24em;margin:4em auto}"
        "input,button{font:inherit;width:100%;box-sizing:border-box;margin:.4em "
        "0;padding:.4em}</style>"
        "<h1>" +
            title + "</h1>" + content,
        "text/html; charset=utf-8"};
}

void mailLink(const Call &call, LinkKind kind, const std::string &email) {
    const bool verify = kind == LinkKind::Verify;
    const auto token = newToken();
    const auto sent = call.backend.data.rows(
        "insert into links select :hash, :kind, id, now(:lifetime), null from accounts where "
        "email = :email returning kind",
        {{"hash", hashOf(token)}, {"kind", verify ? "verify" : "reset"},
            {"lifetime", verify ? 24 * 3600 : 3600}, {"email", email}});
    if (!sent.empty())
        call.backend.send({email, verify ? "Verify your e-mail address" : "Choose a new password",
            call.backend.url + (verify ? "/verify-email?token=" : "/reset-password?token=") +
                token});
}

/// Same response for every address, to hide which accounts exist.
static Response sendAgain(Call &call, LinkKind kind) {
    call.values.update({{"email", emailOf(call)}, {"kind", int(kind)}});
    const auto recent = call.rows(
        "select at from mailRequests where email = :email and kind = :kind and at > now(-600)");
    if (recent.size() >= 5) throw HttpError{429, "TOO_MANY_REQUESTS", "Try again in some minutes."};
    call.run("insert into mailRequests values (:email, :kind, now())");
    if (kind == LinkKind::Reset ||
        !call.row("select 1 from accounts where email = :email and emailVerifiedAt is null")
            .is_null())
        mailLink(call, kind, call.text("email"));
    return Json{{"ok", true}};
}

/// A link that has not expired.
static Json opened(Call &call, const char *kind) {
    call.values.update({{"hash", hashOf(call.text("token"))}, {"kind", kind}});
    return call.row(
        "select accountId, usedAt from links where hash = :hash and kind = :kind and until > "
        "now()");
}

static Response expired() {
    return page(
        "This link is no longer valid", "<p>Ask for a new mail in the application.</p>", 410);
}

/// Also for whoever opens the link twice.
static Response verify(Call &call) {
    if (opened(call, "verify").is_null()) return expired();
    call.run(
        "update accounts set emailVerifiedAt = coalesce(emailVerifiedAt, now()) where id = (select "
        "accountId from links where hash = :hash)");
    return page(
        "Your e-mail address is verified", "<p>Go back to the application and sign in.</p>");
}

/// A browser sends a form twice after a double click, and shows this second response.
static Response alreadyReset() {
    return page("Your password is changed",
        "<p>Go back to the application and sign in. This link has been used: to change the "
        "password again, ask for a new mail there.</p>",
        410);
}

static Response resetForm(
    Call &call, const std::string &hint = "Use at least 8 characters with a letter and a digit.") {
    const auto link = opened(call, "reset");
    if (link.is_null()) return expired();
    if (!link["usedAt"].is_null()) return alreadyReset();
    const auto token = QString::fromStdString(call.text("token")).toHtmlEscaped().toStdString();
    return page("Choose a new password",
        "<form method=post action=/reset-password><input type=hidden name=token value=\"" + token +
            "\">"
            "<input type=password name=password autofocus required><p>" +
            hint + "</p><button>Save</button></form>");
}

static Response resetPassword(Call &call) {
    const auto link = opened(call, "reset");
    if (link.is_null() || !link["usedAt"].is_null()) return resetForm(call);  // which says why
    try {
        checkPassword(call.text("password"), "password");
    } catch (const HttpError &weak) { return resetForm(call, weak.errors["password"]); }

    call.values.update(
        {{"account", link["accountId"]}, {"passwordHash", hashOfPassword(call.text("password"))}});
    call.run(
        "update accounts set passwordHash = :passwordHash, emailVerifiedAt = "
        "coalesce(emailVerifiedAt, now()) where id = :account");
    call.run("delete from sessions where accountId = :account");
    call.run("update links set usedAt = now() where accountId = :account and kind = 'reset'");
    return page("Your password is changed", "<p>Go back to the application and sign in.</p>");
}

std::vector<Route> mailRoutes() {
    return {
        {"POST", "/v1/auth/password-reset/request",
            [](Call &call) { return sendAgain(call, LinkKind::Reset); }, true},
        {"POST", "/v1/auth/verify-email/resend",
            [](Call &call) { return sendAgain(call, LinkKind::Verify); }, true},
        {"GET", "/verify-email", verify, true},
        {"GET", "/reset-password", [](Call &call) { return resetForm(call); }, true},
        {"POST", "/reset-password", resetPassword, true},
    };
}

}  // namespace dev
