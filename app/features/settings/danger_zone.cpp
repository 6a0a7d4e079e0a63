#include "danger_zone.h"
#include "app.h"
#include "byok_key_storage.h"
#include "config/preferences.h"
#include "data/api/account_api.h"
#include "data/auth/auth_controller.h"
#include "data/local/pending_review_store.h"
#include "data/local/remembered_email.h"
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
    const auto failure = co_await failureOf(
        app_.session->the<StudyRepository>().reset(app_.session->the<PendingReviewStore>()));
    app_.ui.say(failure ? texts.resetFailed() : texts.resetSuccess());
}

/// Removes from this device all that names the learner.
static Task<> forget(App &app, AuthUserResponse learner) {
    Preferences::Changes changes;
    auto &preferences = *app.around.preferences;
    for (const QString &key : preferences.keys(""))
        if (key.contains(learner.id) || key.startsWith("quelta.survey."))
            changes[key] = std::nullopt;
    if (app.rememberedEmail.email() == learner.email) co_await app.rememberedEmail.clear();
    co_await preferences.change(changes);
}

/// Once the server has deleted the account, nothing keeps the learner here.
static Task<> deleteAccountOf(App &app, AuthUserResponse learner) {
    co_await app.api.accountController().delete2();
    if (app.session) co_await app.session->the<PendingReviewStore>().clear();
    if (app.session) co_await app.session->the<ByokKeyStorage>().forget();
    try {
        co_await app.auth.signOut();
    } catch (const std::exception &) {
        // The learner is signed out all the same.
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
    if (agreed && co_await failureOf(deleteAccountOf(app_, app_.auth.state().user)))
        app_.ui.say(texts.deleteAccountFailed());
}
