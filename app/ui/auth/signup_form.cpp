#include "signup_form.h"
#include "core/router.h"
#include "data/auth/auth_controller.h"
#include "data/http/api_failure.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "failure_texts.h"
#include "form_rules.h"

QString SignupForm::email() const { return remembered_.typed; }

void SignupForm::keepTypedEmail(const QString &email) { remembered_.typed = email.trimmed(); }

bool SignupForm::isGoodPassword(const QString &password) const { return isValidPassword(password); }

bool SignupForm::canSubmit(const QString &email, const QString &password,
    const QString &confirmation, bool privacyAgreed, bool termsAgreed) const {
    return canSubmitSignup(email, password, confirmation, privacyAgreed, termsAgreed);
}

void SignupForm::submit(const QString &email, const QString &password, int jlptLevel) {
    if (!busy()) signUp(email.trimmed(), password, jlptLevel).detach();
}

Task<> SignupForm::signUp(QString email, QString password, int jlptLevel) {
    publish({});
    auto failure = co_await failureOf(accounts_.signup(email, jlptLevel, password));
    if (failure && unanswered(failure)) answerLost_ = true;
    if (answerLost_ && answered(failure, 409)) {
        const auto refusal =
            co_await failureOf(auth_.signIn(email, password, closing_.get_token()));
        if (!refusal) co_return remembered_.typed.clear();
        if (isEmailNotVerified(refusal)) failure = nullptr;
    }
    if (failure) co_return show(failure);
    remembered_.typed = email;
    ui_.router.go("/verify-email");
}

/// Errors of fields are shown below them, others as a notice.
void SignupForm::show(std::exception_ptr failure) {
    const auto errors = signupFieldErrors(failure);
    bool elsewhere = errors.empty();
    SignupState next;
    for (const auto &[field, message] : errors) {
        if (field == "email") next.emailError = message;
        else if (field == "password") next.passwordError = message;
        else elsewhere = true;
    }
    publish(next);
    if (elsewhere) ui_.warn(signupErrorMessage(ui_.texts, failure));
}
