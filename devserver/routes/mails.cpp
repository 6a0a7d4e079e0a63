#include "devserver/core/secrets.h"
#include "devserver/routes/account.h"
#include "devserver/routes/routes.h"
#include <QString>

namespace dev {

/// In the language of the browser: the application's requests for mails don't tell theirs.
static std::string text(const Call &call, const char *english, const char *korean) {
    return call.request.header("accept-language").starts_with("ko") ? korean : english;
}

static Response page(const Call &call, const std::string &content, int status = 200) {
    return {status,
        "<!doctype html><html lang=" + text(call, "en", "ko") +
            "><meta charset=utf-8><title>Quelta</title><style>body{font:18px "
            "sans-serif;max-width:24em;margin:4em auto}"
            "input,button{font:inherit;width:100%;box-sizing:border-box;margin:.4em "
            "0;padding:.4em}</style>" +
            content,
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
        call.backend.send({email,
            verify ? "Verify your e-mail address · 이메일 인증"
                   : "Choose a new password · 비밀번호 재설정",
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
        call.has("select 1 from accounts where email = :email and emailVerifiedAt is null"))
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

static Response expired(const Call &call) {
    return page(call,
        text(call,
            "<h1>This link is no longer valid</h1><p>Ask for a new mail in the application.</p>",
            "<h1>만료된 링크예요</h1><p>앱에서 메일을 다시 요청해주세요.</p>"),
        410);
}

/// Also for whoever opens the link twice.
static Response verify(Call &call) {
    if (opened(call, "verify").is_null()) return expired(call);
    call.run(
        "update accounts set emailVerifiedAt = coalesce(emailVerifiedAt, now()) where id = (select "
        "accountId from links where hash = :hash)");
    return page(call,
        text(call,
            "<h1>Your e-mail address is verified</h1><p>Go back to the application and sign "
            "in.</p>",
            "<h1>이메일을 인증했어요</h1><p>앱으로 돌아가 로그인해주세요.</p>"));
}

static Response passwordChanged(const Call &call) {
    return page(call,
        text(call,
            "<h1>Your password is changed</h1><p>Go back to the application and sign in.</p>",
            "<h1>비밀번호를 변경했어요</h1><p>앱으로 돌아가 로그인해주세요.</p>"));
}

static Response resetForm(Call &call, bool isWeak = false) {
    const auto link = opened(call, "reset");
    if (link.is_null() || !link["usedAt"].is_null()) return expired(call);
    const auto token = QString::fromStdString(call.text("token")).toHtmlEscaped().toStdString();
    return page(call,
        text(call, "<h1>Choose a new password</h1>", "<h1>새 비밀번호를 입력해주세요</h1>") +
            (isWeak ? text(call, "<p role=alert><b>This password is too weak.</b>",
                          "<p role=alert><b>사용할 수 없는 비밀번호예요.</b>")
                    : "") +
            "<form method=post action=/reset-password><input type=hidden name=token value=\"" +
            token + "\"><input type=password name=password autofocus required>" +
            text(call,
                "<p>Use at least 8 characters with a letter and a digit.</p><button>Save</button>",
                "<p>영문자와 숫자를 포함하여 8자 이상</p><button>저장</button>") +
            "</form>");
}

/// A browser sends a form twice after a double click, and shows the second response.
static bool isRepeated(const Call &call, const Json &link) {
    const auto account = call.backend.data.rows(
        "select passwordHash from accounts where id = :id", {{"id", link["accountId"]}});
    return isPassword(call.text("password"), account.at(0)["passwordHash"]);
}

static Response resetPassword(Call &call) {
    const auto link = opened(call, "reset");
    if (link.is_null()) return expired(call);
    if (!link["usedAt"].is_null())
        return isRepeated(call, link) ? passwordChanged(call) : expired(call);
    try {
        checkPassword(call.text("password"), "password");
    } catch (const HttpError &) { return resetForm(call, true); }

    call.values.update(
        {{"account", link["accountId"]}, {"passwordHash", hashOfPassword(call.text("password"))}});
    call.run(
        "update accounts set passwordHash = :passwordHash, emailVerifiedAt = "
        "coalesce(emailVerifiedAt, now()) where id = :account");
    call.run("delete from sessions where accountId = :account");
    call.run("update links set usedAt = now() where accountId = :account and kind = 'reset'");
    return passwordChanged(call);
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
