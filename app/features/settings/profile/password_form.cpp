#include "password_form.h"
#include "account_change.h"
#include "core/router.h"
#include "form_rules.h"
#include "password_texts.h"
#include "profile_failures.h"

PasswordForm::PasswordForm(AuthController &auth, AuthRepository &accounts, const Ui &ui)
    : ViewModel(Ready), auth_(auth), accounts_(accounts), ui_(ui) {
    const auto read = [this] {
        // unchanged while the form is being submitted
        if (!busy()) publish({.passwordSet = auth_.state().user.passwordSet});
    };
    read();
    connect(&auth, &AuthController::changed, this, read);
}

bool PasswordForm::isGood(const QString &password) const { return isValidPassword(password); }

void PasswordForm::submit(const QString &current, const QString &next) {
    if (!busy()) send(state_.passwordSet ? std::optional(current) : std::nullopt, next).start();
}

Task<> PasswordForm::send(std::optional<QString> current, QString next) {
    change([](auto &s) { s.currentWrong = false; });
    const auto failure =
        co_await failureOf(reloadUserAfter(auth_, accounts_.changePassword(current, next)));
    if (changePasswordFieldError(ui_.texts, failure))
        co_return change([](auto &s) { s.currentWrong = true; });
    if (failure) co_return ui_.warn(ui_.texts.password().failed());
    ui_.router.close(this);
    ui_.say(ui_.texts.password().success());
}
