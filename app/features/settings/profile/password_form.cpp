#include "password_form.h"
#include "account_change.h"
#include "core/router.h"
#include "data/http/api_failure.h"
#include "form_rules.h"
#include "password_texts.h"
#include "profile_failures.h"

PasswordForm::PasswordForm(
    AuthController &auth, AuthRepository &accounts, UnconfirmedPassword &unconfirmed, const Ui &ui)
    : ViewModel(Ready), auth_(auth), accounts_(accounts), unconfirmed_(unconfirmed), ui_(ui) {
    const auto read = [this] {
        // unchanged while the form is being submitted
        if (!busy()) publish({.passwordSet = auth_.state().user.passwordSet});
    };
    read();
    connect(&auth, &AuthController::changed, this, read);
}

bool PasswordForm::isGood(const QString &password) const { return isValidPassword(password); }

void PasswordForm::submit(const QString &current, const QString &next) {
    if (!busy()) send(state_.passwordSet ? std::optional(current) : std::nullopt, next).detach();
}

/// Repeats the request once if its response is lost. An earlier attempt may have changed the
/// password, so that the new one is the current one now.
static Task<AuthUserResponse> request(AuthController &auth, Run session, AuthRepository &accounts,
    std::optional<QString> current, QString next, bool isRepeated) {
    std::exception_ptr failure;
    try {
        co_return co_await accounts.changePassword(current, next);
    } catch (const std::exception &) { failure = std::current_exception(); }
    if (!isRepeated && unanswered(failure))
        co_return co_await request(auth, session, accounts, current, next, true);
    if (isRepeated && answered(failure, 400, "INVALID_CURRENT_PASSWORD"))
        co_return co_await accounts.changePassword(next, next);
    std::rethrow_exception(failure);
}

/// Nothing starts without a connection. From then on the new password is unconfirmed until there is
/// a response, which the page may not live to see.
static Task<> changePassword(AuthController &auth, Run session, AuthRepository &accounts,
    std::optional<QString> current, QString next, UnconfirmedPassword &unconfirmed) {
    co_await accounts.me();
    const bool isRepeated = std::exchange(unconfirmed.text, next) == next;
    try {
        co_await request(auth, session, accounts, current, next, isRepeated);
    } catch (const std::exception &) {
        if (!unanswered(std::current_exception())) unconfirmed.text.clear();
        throw;
    }
    unconfirmed.text.clear();
}

Task<> PasswordForm::send(std::optional<QString> current, QString next) {
    change([](auto &s) { s.currentWrong = false; });
    const auto failure = co_await failureOf(reloadUserAfter(
        auth_, changePassword(auth_, auth_.session(), accounts_, current, next, unconfirmed_)));
    if (changePasswordFieldError(ui_.texts, failure))
        co_return change([](auto &s) { s.currentWrong = true; });
    const PasswordTexts texts(ui_.texts);
    if (failure)
        co_return ui_.warn(unconfirmed_.text.isEmpty() ? texts.failed() : texts.unanswered());
    ui_.router.close(this);
    ui_.say(texts.success());
}
