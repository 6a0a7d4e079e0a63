/*
 * Keeps accounts in the `accounts` table and runs sign-up, password change, agreement to the terms
 * and deletion. Sign-up gathers the errors of its fields, refuses a taken address, and only then
 * inserts through `createAccount` and mails the link. `addAccount` uses the same insert for a
 * ready account with sample study. Handlers for an existing account find its row by `:me`.
 */
#include "devserver/core/sample.h"
#include "devserver/core/secrets.h"
#include "devserver/routes/account.h"
#include "devserver/routes/routes.h"
#include <QRegularExpression>

namespace dev {

// Tells only whether there is a password or a linked identity, not the hash or the subject. One
// missing agreement is enough for `consentRequired`.
Json accountOf(const Call &call) {
    return call.found(R"(
        select appleSubject is not null as "appleLinked?", avatarUrl, termsAgreedAt is null or privacyAgreedAt is null as "consentRequired?",
               email, emailVerifiedAt is not null as "emailVerified?", googleSubject is not null as "googleLinked?", id, nickname,
               passwordHash is not null as "passwordSet?"
        from accounts where id = :me)");
}

std::string emailOf(const Call &call) {
    return QByteArray::fromStdString(call.text("email")).trimmed().toStdString();
}

void checkPassword(const std::string &password, const char *field) {
    // The lookaheads demand an ASCII letter and a digit anywhere: `abcdefg1` passes, `abcdefgh`
    // doesn't. The dot has to match line breaks too, or a password containing one could fail.
    static const QRegularExpression rule(
        "^(?=.*[A-Za-z])(?=.*[0-9]).{8,}$", QRegularExpression::DotMatchesEverythingOption);
    if (!rule.match(QString::fromStdString(password)).hasMatch())
        throw HttpError{400, "INVALID_INPUT", "The password is too weak.",
            {{field, "Use at least 8 characters with a letter and a digit."}}};
}

void checkCurrentPassword(const Call &call) {
    const Json hash =
        call.found("select passwordHash from accounts where id = :me")["passwordHash"];
    // A null hash skips the check, so an account with only a linked identity can set its first
    // password.
    if (!hash.is_null() && !isPassword(call.text("currentPassword"), hash))
        throw HttpError{400, "INVALID_CURRENT_PASSWORD", "The current password is wrong."};
}

Json createAccount(Backend &backend, const Json &account) {
    auto values = account;
    if (const auto password = account.value("password", ""); !password.empty())
        values["passwordHash"] = hashOfPassword(password);
    // An agreement that isn't given stays null, which `accountOf` reports as `consentRequired`.
    // `returning id` hands back the new ID, which the settings row needs.
    values["id"] = backend.data.rows(R"(
        insert into accounts (id, email, passwordHash, nickname, jlptLevel, termsAgreedAt, privacyAgreedAt, createdAt)
        values (newId(), :email, :passwordHash, nullif(:nickname, ''), :jlptLevel,
                iif(:termsAgreed, now(), null), iif(:privacyAgreed, now(), null), now()) returning id)",
        values)[0]["id"];
    backend.data.rows("insert into settings (userId) values (:id)", values);
    return values["id"];
}

void addAccount(Backend &backend, const std::string &email, const std::string &password, int days) {
    backend.data.atomically([&] {
        const auto id = createAccount(backend,
            {{"email", email}, {"password", password}, {"jlptLevel", 4}, {"termsAgreed", true},
                {"privacyAgreed", true}});
        // Verified at once, since no link is mailed on this path.
        backend.data.rows(
            "update accounts set emailVerifiedAt = now() where id = :id", {{"id", id}});
        addSampleStudy(backend.data, id, days);
    });
}

static Response signUp(Call &call) {
    static const QRegularExpression address(R"(^[^@\s]+@[^@\s]+\.[^@\s]+$)");
    const auto email = emailOf(call);
    Json errors = Json::object();
    if (!address.match(QString::fromStdString(email)).hasMatch())
        errors["email"] = "This is not an e-mail address.";
    // Caught so that a weak password is reported together with the errors of the other fields.
    try {
        checkPassword(call.text("password"), "password");
    } catch (const HttpError &weak) { errors.update(weak.errors); }
    // Only a JSON `true` counts: a missing field or the string "true" is an error too.
    for (const auto *agreement : {"termsAgreed", "privacyAgreed"})
        if (call.values.value(agreement, Json()) != true)
            errors[agreement] = "This agreement is needed.";
    if (!errors.empty())
        throw HttpError{400, "INVALID_INPUT", "Some fields are not valid.", errors};

    // The query and the insert below take the address from `call.values`, so the trimmed one must
    // be there first.
    call.values["email"] = email;
    if (call.has("select 1 from accounts where email = :email"))
        throw HttpError{409, "EMAIL_TAKEN", "This address has an account."};
    createAccount(call.backend, call.values);
    mailLink(call, LinkKind::Verify, email);
    return Json{{"ok", true}};
}

static Response changePassword(Call &call) {
    checkCurrentPassword(call);
    checkPassword(call.text("newPassword"), "newPassword");
    call.values.update({{"hash", hashOfPassword(call.text("newPassword"))},
        {"access", hashOf(call.request.cookie("access"))}});
    call.run("update accounts set passwordHash = :hash where id = :me");
    // The hash of this request's cookie spares its own session. The account's other sessions end.
    call.run("delete from sessions where accountId = :me and accessHash <> :access");
    return accountOf(call);
}

static Response agreeToTerms(Call &call) {
    call.run("update accounts set termsAgreedAt = now(), privacyAgreedAt = now() where id = :me");
    return call.row(
        "select privacyAgreedAt, null as storageAgreedAt, termsAgreedAt from accounts where id = "
        ":me");
}

static Response deleteAccount(Call &call) {
    call.run("delete from accounts where id = :me");
    return 204;
}

std::vector<Route> accountRoutes() {
    return {
        {"POST", "/v1/auth/signup", signUp, true},
        {"POST", "/v1/auth/password", changePassword},
        {"POST", "/v1/account/consent/terms", agreeToTerms},
        {"DELETE", "/v1/account", deleteAccount},
    };
}

}  // namespace dev
