#include "google_link.h"
#include "account_change.h"
#include "core/router.h"
#include "data/repositories/profile_repository.h"
#include "profile_failures.h"
#include "settings_texts.h"
#include "social_sign_in.h"

bool GoogleLink::available() const { return SocialSignIn::available(); }

void GoogleLink::start() {
    if (!busy()) link().detach();
}

Task<> GoogleLink::link() {
    const Task<std::optional<QString>> asking = auth_.askGoogle();
    if (co_await failureOf(asking)) co_return;  // the error was displayed there
    const auto idToken = co_await asking;
    if (idToken)
        ui_.router
            .ask("Settings/Profile/GoogleLinkSheet", {},
                std::make_unique<GoogleLinkForm>(auth_, profiles_, ui_, *idToken))
            .detach();
}

void GoogleLinkForm::submit(const QString &password) {
    if (!busy()) send(password).detach();
}

Task<> GoogleLinkForm::send(QString password) {
    publish({});
    const auto failure =
        co_await failureOf(reloadUserAfter(auth_, profiles_.linkGoogle(password, idToken_)));
    if (googleLinkFieldError(ui_.texts, failure)) co_return publish({.passwordWrong = true});
    if (!failure || googleLinkShouldCloseSheet(failure)) ui_.router.close(this);
    if (failure) ui_.warn(googleLinkErrorMessage(ui_.texts, failure));
    else ui_.say(SettingsTexts(ui_.texts).profile().googleLinked());
}
