#include "danger_zone.h"
#include "app.h"
#include "common_texts.h"
#include "data/api/account_api.h"
#include "data/auth/auth_controller.h"
#include "data/http/api_failure.h"
#include "data/local/account_removal.h"
#include "data/local/pending_review_store.h"
#include "data/repositories/auth_repository.h"
#include "data/repositories/study_repository.h"
#include "dialogs.h"
#include "session.h"
#include "settings_texts.h"
#include "ui.h"
#include <QEventLoopLocker>

void DangerZone::reset() {
    if (!busy()) askToReset().detach();
}

void DangerZone::deleteAccount() {
    if (!busy()) askToDeleteAccount().detach();
}

Task<> DangerZone::askToReset() {
    const SettingsTexts texts(app_.texts);
    const bool agreed = co_await confirm(app_.router,
        {.title = texts.resetTitle(),
            .message = texts.resetDesc(),
            .confirmLabel = texts.reset(),
            .confirmKey = "settings-reset-confirm",
            .destructive = true});
    if (!agreed) co_return;
    const QEventLoopLocker open;  // keeps the process running without a window
    // nothing starts without a connection
    if (co_await failureOf(app_.accounts.me())) co_return app_.ui.warn(texts.resetFailed());
    Session &session = *app_.session;
    const auto failure = co_await failureOf(
        session.service<StudyRepository>().reset(session.service<PendingReviewStore>()));
    if (!failure) app_.ui.say(texts.resetSuccess());
    else app_.ui.warn(unanswered(failure) ? texts.resetUnanswered() : texts.resetFailed());
}

/// Nothing starts without a connection, or after the learner has signed out.
static Task<> prepare(App &app, Run) { co_await app.accounts.me(); }

/// The sign-in page says why it is there. Somebody else may have signed in meanwhile.
static Task<> signOutOf(App &app, QString userId) {
    if (app.auth.userId() != userId) co_return;
    try {
        co_await app.auth.signOut(true);
    } catch (const std::exception &) {
        // The learner is signed out anyway.
    }
}

/// Asks the server, whose refusal also ends the session and deletes the learner's data here.
static Task<bool> isAlreadyDeleted(App &app) {
    try {
        co_await app.accounts.me();
    } catch (const std::exception &) {
        // still no connection, or the session has ended
    }
    co_return app.auth.state().accountDeleted;
}

static Task<> deleteAccountOf(App &app, AuthUserResponse learner) {
    const QEventLoopLocker running;  // also without a window
    co_await prepare(app, app.auth.session());
    std::exception_ptr failure;
    try {
        co_await app.api.accountController().delete2();
    } catch (const std::exception &) { failure = std::current_exception(); }
    if (failure) {
        // the response may have been lost
        if (co_await isAlreadyDeleted(app)) co_return;
        std::rethrow_exception(failure);
    }
    AccountRemoval removal(app.platform);
    co_await removal.confirm(learner.id, learner.email);
    co_await signOutOf(app, learner.id);
    co_await removal.complete();
}

Task<> DangerZone::askToDeleteAccount() {
    const SettingsTexts texts(app_.texts);
    const bool agreed = co_await confirm(app_.router,
        {.title = texts.deleteAccountTitle(),
            .message = texts.deleteAccountDesc(),
            .confirmLabel = texts.deleteAccountConfirm(),
            .confirmKey = "danger-delete-account-confirm",
            .iconName = "trash-2",
            .destructive = true});
    if (!agreed) co_return;
    const auto failure = co_await failureOf(deleteAccountOf(app_, app_.auth.state().user));
    // the state of the account is unknown
    if (failure)
        app_.ui.say(
            unanswered(failure) ? CommonTexts(app_.texts).offline() : texts.deleteAccountFailed());
}
