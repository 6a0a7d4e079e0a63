#include "login_form.h"
#include "data/local/remembered_email.h"
#include "core/router.h"
#include "data/auth/auth_controller.h"
#include "failure_texts.h"
#include "form_rules.h"
#include "dialogs.h"
#include "notices.h"
#include "l10n/texts.h"

LoginForm::LoginForm(AuthController &auth, AuthRepository &accounts, RememberedEmail &remembered, Router &router, Notices &notices, Texts &texts)
    : ViewModel(Ready), auth_(auth), accounts_(accounts), remembered_(remembered), router_(router), notices_(notices), texts_(texts),
      social_(auth, notices, texts) {}

QString LoginForm::rememberedEmail() const { return remembered_.email().value_or(QString()); }

bool LoginForm::canSubmit(const QString &email, const QString &password) const { return canSubmitLogin(email, password); }

void LoginForm::submit(const QString &email, const QString &password, bool remember) {
    if (state_.signingIn || !canSubmitLogin(email, password)) return;
    (remember ? remembered_.save(email.trimmed()) : remembered_.clear()).start();
    signIn(email.trimmed(), password).start();
}

// Nothing leads on from here: the session begins, and the guard shows where.
Task<> LoginForm::signIn(QString email, QString password) {
    change([](auto &s) { s.signingIn = true; });
    std::exception_ptr failure;
    try {
        co_await auth_.signIn(email, password);
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    change([](auto &s) { s.signingIn = false; });
    if (!failure) co_return;
    if (isEmailNotVerified(failure)) offerResend(email).start();
    else notices_.show(loginErrorMessage(texts_, failure), Notices::Warning);
}

/// Belongs to the notices: the learner hears of the mail on every page.
static Task<> resendVerification(Notices &notices, AuthRepository &accounts, Texts &texts, QString email) {
    try {
        co_await accounts.resendVerification(email);
        notices.show(texts.auth().verifyResent());
    } catch (const std::exception &) {
        notices.show(resendVerificationErrorMessage(texts, std::current_exception()), Notices::Warning);
    }
}

Task<> LoginForm::offerResend(QString email) {
    const bool send = co_await confirm(router_, {.title = texts_.auth().notVerifiedTitle(),
                                                 .message = texts_.auth().notVerifiedMessage(email),
                                                 .confirmLabel = texts_.auth().resend(),
                                                 .cancelLabel = texts_.common().confirm(),
                                                 .confirmKey = "login-resend-verification",
                                                 .iconName = "mail",
                                                 .calm = true});
    if (send) resendVerification(notices_, accounts_, texts_, email).start();
}
