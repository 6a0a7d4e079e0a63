#include "login_form.h"
#include "auth_texts.h"
#include "common_texts.h"
#include "data/auth/auth_controller.h"
#include "data/http/api_failure.h"
#include "data/local/remembered_email.h"
#include "dialogs.h"
#include "failure_texts.h"
#include "form_rules.h"

LoginForm::LoginForm(
    AuthController &auth, AuthRepository &accounts, RememberedEmail &remembered, const Ui &ui)
    : ViewModel(Ready),
      auth_(auth),
      accounts_(accounts),
      remembered_(remembered),
      ui_(ui),
      remembers_(email() == remembered.email()),
      social_(auth, ui) {
    endsWithPage_ = true;
    if (!remembered.typed.isEmpty()) auth.formInUse = true;
    connect(&auth, &AuthController::changed, this, &LoginForm::changed);
}

bool LoginForm::offline() const { return auth_.state().offline; }
bool LoginForm::expired() const { return auth_.state().expired; }
bool LoginForm::accountDeleted() const { return auth_.state().accountDeleted; }
bool LoginForm::forgotten() const { return auth_.lostSession(); }
bool LoginForm::resumable() const { return auth_.state().resumable && !offline(); }
QString LoginForm::resumableEmail() const {
    return resumable() ? auth_.state().user.email : QString();
}

void LoginForm::resume() {
    if (busy()) return;
    signingIn_ = std::make_unique<ScopedStopSource>();
    failureOf(auth_.resume()).detach();
}

QString LoginForm::email() const {
    return remembered_.typed.isEmpty() ? remembered_.email().value_or(QString())
                                       : remembered_.typed;
}
void LoginForm::keepTypedEmail(const QString &email) {
    remembered_.typed = email.trimmed();
    auth_.formInUse = true;
}

/// Whether the address was typed over, not corrected.
static bool isReplaced(const QString &before, const QString &now) {
    return before.size() > 1 && (now.size() <= 1 || now[0] != before[0]);
}

void LoginForm::edited(const QString &email, const QString &password) {
    const bool replaced = isReplaced(std::exchange(address_, email), email);
    remembers_ = email == remembered_.email() || (remembers_ && !replaced);
    if (replaced) emit otherAddress();
    emit changed();
    signingIn_ = std::make_unique<ScopedStopSource>();
    auth_.formInUse = email != remembered_.email().value_or(QString()) || !password.isEmpty();
}

bool LoginForm::canSubmit(const QString &email, const QString &password) const {
    return canSubmitLogin(email, password);
}

void LoginForm::submit(const QString &email, const QString &password, bool remember) {
    if (busy() || !canSubmitLogin(email, password)) return;
    remembered_.typed.clear();
    (remember ? remembered_.save(email.trimmed()) : remembered_.clear()).detach();
    signIn(email.trimmed(), password, signingIn_->get_token()).detach();
}

/// Whether a sign-in was refused by the captive portal that has refused the session, too, rather
/// than for a wrong password.
bool LoginForm::refusedByPortal(std::exception_ptr failure) const {
    return offline() && answered(failure, 401) && !apiFailureOf(failure)->code;
}

// Doesn't navigate: the route guard does, once the session has started.
Task<> LoginForm::signIn(QString email, QString password, std::stop_token stop) {
    const auto failure = co_await failureOf(auth_.signIn(email, password, stop));
    if (!failure || stop.stop_requested()) co_return;
    if (isEmailNotVerified(failure)) co_return offerResend(email).detach();
    if (refusedByPortal(failure)) co_return ui_.warn(CommonTexts(ui_.texts).offline());
    ui_.warn(loginErrorMessage(ui_.texts, failure));
    if (answered(failure, 401)) emit refused();
}

/// Owned by the notices, since the result is also shown on later pages.
static Task<> resendVerification(Notices &, AuthRepository &accounts, const Ui &ui, QString email) {
    try {
        co_await accounts.resendVerification(email);
        ui.say(AuthTexts(ui.texts).verifyResent());
    } catch (const std::exception &) {
        ui.warn(resendVerificationErrorMessage(ui.texts, std::current_exception()));
    }
}

Task<> LoginForm::offerResend(QString email) {
    const AuthTexts texts(ui_.texts);
    const bool send = co_await confirm(ui_.router,
        {.title = texts.notVerifiedTitle(),
            .message = texts.notVerifiedMessage(email),
            .confirmLabel = texts.resend(),
            .cancelLabel = CommonTexts(ui_.texts).close(),
            .confirmKey = "login-resend-verification",
            .iconName = "mail",
            .calm = true});
    if (send) resendVerification(ui_.notices, accounts_, ui_, email).detach();
}
