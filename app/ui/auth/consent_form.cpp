#include "consent_form.h"
#include "data/api/quelta_api_client.h"
#include "data/auth/auth_controller.h"
#include "notices.h"
#include "l10n/texts.h"

ConsentForm::ConsentForm(AuthController &auth, QueltaApiClient &api, Notices &notices, Texts &texts)
    : ViewModel(Ready), auth_(auth), api_(api), notices_(notices), texts_(texts), preselected_(preselectLevel()) {}

// Who agrees to new terms keeps the level of the profile.
Task<> ConsentForm::preselectLevel() {
    try {
        const auto profile = co_await api_.profileController().getV1Profile();
        if (levelKnown_) co_return;
        levelKnown_ = true;
        if (profile.jlptLevel) change([&](auto &s) { s.jlptLevel = *profile.jlptLevel; });
    } catch (const std::exception &) {
        // The learner chooses the level by hand.
    }
}

void ConsentForm::chooseLevel(int level) {
    levelKnown_ = true;
    change([&](auto &s) { s.jlptLevel = level; });
}

void ConsentForm::submit() {
    if (!state_.submitting) agree().start();
}

Task<> ConsentForm::agree() {
    change([](auto &s) { s.submitting = true; });
    bool failed = false;
    try {
        co_await preselected_;
        if (levelKnown_) co_await api_.profileController().update({.jlptLevel = state_.jlptLevel});
        co_await auth_.recordRequiredConsent();
    } catch (const std::exception &) {
        failed = true;
    }
    change([](auto &s) { s.submitting = false; });
    if (failed) notices_.show(texts_.consent().failed(), Notices::Warning);
}

void ConsentForm::signOut() {
    change([](auto &s) { s.signingOut = true; });
    auth_.signOut().start();
}
