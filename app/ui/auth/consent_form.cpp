#include "consent_form.h"
#include "consent_texts.h"
#include "data/auth/auth_controller.h"
#include "data/repositories/profile_repository.h"
#include "sign_out.h"

// Existing users keep the JLPT level of their profile.
Task<> ConsentForm::preselectLevel() {
    std::optional<int> known;
    try {
        known = (co_await profile_.get()).jlptLevel;
    } catch (const std::exception &) {
        co_return;  // keeps the default selection
    }
    if (std::exchange(levelKnown_, true) || !known) co_return;
    change([&](auto &s) { s.jlptLevel = *known; });
}

void ConsentForm::chooseLevel(int level) {
    levelKnown_ = true;
    change([&](auto &s) { s.jlptLevel = level; });
}

void ConsentForm::submit() {
    if (!busy()) agree().detach();
}

Task<> ConsentForm::agree() {
    if (co_await failureOf(send())) ui_.warn(ConsentTexts(ui_.texts).failed());
}

Task<> ConsentForm::send() {
    co_await preselected_;
    if (levelKnown_) co_await profile_.update({.jlptLevel = state_.jlptLevel});
    co_await auth_.recordRequiredConsent();
}

void ConsentForm::signOut() { signOutOrWarn(auth_, ui_).detach(); }
