#include "password_reset_form.h"
#include "data/repositories/auth_repository.h"
#include "failure_texts.h"
#include "form_rules.h"
#include "notices.h"
#include "l10n/texts.h"

using namespace std::chrono_literals;

PasswordResetForm::PasswordResetForm(AuthRepository &accounts, Notices &notices, Texts &texts)
    : ViewModel(Ready), accounts_(accounts), notices_(notices), texts_(texts) {
    second_.setInterval(1s);
    connect(&second_, &QTimer::timeout, this, &PasswordResetForm::tick);
}

bool PasswordResetForm::canSubmit(const QString &email) const { return isValidEmail(email); }

void PasswordResetForm::submit(const QString &email) {
    if (!state_.sending && isValidEmail(email)) send(email.trimmed()).start();
}

void PasswordResetForm::resend() {
    if (!state_.sending && state_.cooldown == 0) send(state_.sentTo).start();
}

Task<> PasswordResetForm::send(QString email) {
    change([](auto &s) { s.sending = true; });
    try {
        co_await accounts_.requestPasswordReset(email);
        publish({.sentTo = email, .cooldown = 60});
        second_.start();
    } catch (const std::exception &) {
        change([](auto &s) { s.sending = false; });
        notices_.show(passwordResetErrorMessage(texts_, std::current_exception()), Notices::Warning);
    }
}

void PasswordResetForm::tick() {
    change([](auto &s) { --s.cooldown; });
    if (state_.cooldown == 0) second_.stop();
}
