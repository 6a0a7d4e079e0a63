#include "leave_confirmation.h"
#include "common_texts.h"
#include "core/app_engine.h"
#include "dialogs.h"

/// The page is closing, for example after saving while the question was open.
LeaveConfirmation::~LeaveConfirmation() {
    if (router_) router_->close(this);
}

Task<bool> LeaveConfirmation::confirmLeaving() {
    if (asked_ && !asked_->settled()) return *asked_;
    const AppEngine &engine = AppEngine::of(this);
    const auto &usual = engine.provided<Texts>()->common();
    router_ = engine.provided<Router>();
    asked_ = confirm(*router_,
        {.title = title_.isEmpty() ? usual.unsavedChangesTitle() : title_,
            .message = message_.isEmpty() ? usual.unsavedChangesDescription() : message_,
            .confirmLabel = confirmLabel_.isEmpty() ? usual.leave() : confirmLabel_,
            .cancelLabel = cancelLabel_,
            .about = this});
    return *asked_;
}

Task<> LeaveConfirmation::askAndSignal() {
    const bool answer = co_await confirmLeaving();
    if (answer) emit agreed();
}
