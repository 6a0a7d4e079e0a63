#include "danger_zone.h"
#include "app.h"
#include "byok_key_storage.h"
#include "common_texts.h"
#include "config/preferences.h"
#include "core/background.h"
#include "data/api/account_api.h"
#include "data/auth/auth_controller.h"
#include "data/http/api_failure.h"
#include "data/local/learner_folder.h"
#include "data/local/pending_review_store.h"
#include "data/local/remembered_email.h"
#include "data/repositories/auth_repository.h"
#include "data/repositories/study_repository.h"
#include "dialogs.h"
#include "session.h"
#include "settings_texts.h"
#include "ui.h"

void DangerZone::reset() {
    if (!busy()) askToReset().start();
}

void DangerZone::deleteAccount() {
    if (!busy()) askToDeleteAccount().start();
}

Task<> DangerZone::askToReset() {
    const auto texts = app_.texts.settings();
    const bool agreed = co_await confirm(app_.router,
        {.title = texts.resetTitle(),
            .message = texts.resetDesc(),
            .confirmLabel = texts.reset(),
            .confirmKey = "settings-reset-confirm",
            .destructive = true});
    if (!agreed) co_return;
    const auto begin = [&session = *app_.session] {
        return session.service<StudyRepository>().reset(session.service<PendingReviewStore>());
    };
    auto failure = co_await failureOf(begin());
    // only the response may have been lost, and a repetition is harmless
    if (failure && unanswered(failure)) failure = co_await failureOf(begin());
    app_.ui.say(failure ? texts.resetFailed() : texts.resetSuccess());
}

/// Deletes all personal data from this device.
static Task<> forget(App &app, AuthUserResponse learner) {
    Preferences::Changes changes;
    auto &preferences = *app.platform.preferences;
    for (const QString &key : preferences.keys(""))
        if (key.contains(learner.id) || key.startsWith("quelta.survey."))
            changes[key] = std::nullopt;
    co_await preferences.change(changes);
    co_await inBackground(
        [folder = app.platform.folder, id = learner.id] { deleteLearnerFolders(folder, id); });
}

/// Completes when the account is deleted, even if the response was lost.
static Task<> deleteOnServer(App &app) {
    std::exception_ptr failure;
    try {
        co_return co_await app.api.accountController().delete2();
    } catch (const HttpFailure &) { failure = std::current_exception(); }
    if (!unanswered(failure)) std::rethrow_exception(failure);
    try {
        co_await app.accounts.me();
    } catch (const HttpFailure &answer) {
        if (answer.status() == 401) co_return;
        throw;
    }
    std::rethrow_exception(failure);
}

static Task<> forgetSecrets(Session &session) {
    co_await session.service<PendingReviewStore>().clear();
    co_await session.service<ByokKeyStorage>().forget();
}

/// After the deletion on the server, local failures don't prevent the sign-out.
static Task<> deleteAccountOf(App &app, AuthUserResponse learner) {
    const QPointer session = app.session.get();  // may be suspended by then
    co_await deleteOnServer(app);
    // before the sign-in page displays it
    if (app.rememberedEmail.email() == learner.email) app.rememberedEmail.clear().start();
    if (session) co_await forgetSecrets(*session);
    try {
        co_await app.auth.signOut();
    } catch (const std::exception &) {
        // The learner is signed out anyway.
    }
    co_await forget(app, learner);
}

Task<> DangerZone::askToDeleteAccount() {
    const auto texts = app_.texts.settings();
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
            unanswered(failure) ? app_.texts.common().offline() : texts.deleteAccountFailed());
}
