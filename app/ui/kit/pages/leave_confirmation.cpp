#include "leave_confirmation.h"
#include "common_texts.h"
#include "core/app_engine.h"
#include "dialogs.h"
#include "settings_texts.h"

/// Whether the changes are still being saved decides what to ask.
LeaveConfirmation::LeaveConfirmation() {
    connect(this, &LeaveGuard::savingChanged, this, [this] {
        if (asked_ && !asked_->settled()) router_->close(this);
    });
}

/// The page is closing, for example after saving while the question was open.
LeaveConfirmation::~LeaveConfirmation() {
    if (router_) router_->close(this);
}

/// Before a sign-out, the title and the buttons say so instead of what the page does.
Task<bool> LeaveConfirmation::confirmLeaving(bool signingOut) {
    if (asked_ && !asked_->settled()) return *asked_;
    asksToSignOut = signingOut;
    const AppEngine &engine = AppEngine::of(this);
    const Texts &texts = *engine.provided<Texts>();
    const CommonTexts usual(texts);
    router_ = engine.provided<Router>();
    ConfirmDialogOptions question{.title = title_.isEmpty() ? usual.unsavedChangesTitle() : title_,
        .message = message_.isEmpty() ? usual.unsavedChangesDescription() : message_,
        .confirmLabel = confirmLabel_.isEmpty() ? usual.leave() : confirmLabel_,
        .cancelLabel = cancelLabel_,
        .about = this};
    if (saving) {
        question.title = usual.stillSavingTitle();
        question.message = usual.stillSavingDescription();
    }
    if (signingOut) {
        question.title = SettingsTexts(texts).signOutTitle();
        question.confirmLabel = SettingsTexts(texts).signOut();
        question.cancelLabel.clear();
    }
    asked_ = confirm(*router_, question);
    return *asked_;
}

Task<> LeaveConfirmation::askAndSignal() {
    const bool answer = co_await confirmLeaving();
    if (answer) emit agreed();
}
