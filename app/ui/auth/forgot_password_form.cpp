#include "forgot_password_form.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "failure_texts.h"
#include "form_rules.h"

using namespace std::chrono_literals;

ForgotPasswordForm::ForgotPasswordForm(
    AuthRepository &accounts, RememberedEmail &remembered, const Ui &ui)
    : ViewModel(Ready), accounts_(accounts), remembered_(remembered), ui_(ui) {
    second_.setInterval(1s);
    connect(&second_, &QTimer::timeout, this, &ForgotPasswordForm::tick);
}

QString ForgotPasswordForm::email() const { return remembered_.typed; }
void ForgotPasswordForm::keepTypedEmail(const QString &email) {
    remembered_.typed = email.trimmed();
}

bool ForgotPasswordForm::canSubmit(const QString &email) const { return isValidEmail(email); }

void ForgotPasswordForm::submit(const QString &email) {
    if (!busy() && isValidEmail(email)) send(email.trimmed()).detach();
}

void ForgotPasswordForm::resend() {
    if (!busy() && state_.cooldown == 0) send(state_.sentTo).detach();
}

Task<> ForgotPasswordForm::send(QString email) {
    const auto failure = co_await failureOf(accounts_.requestPasswordReset(email));
    if (failure) co_return ui_.warn(passwordResetErrorMessage(ui_.texts, failure));
    publish({.sentTo = email, .cooldown = 60});
    second_.start();
}

void ForgotPasswordForm::tick() {
    change([](auto &s) { --s.cooldown; });
    if (state_.cooldown == 0) second_.stop();
}
