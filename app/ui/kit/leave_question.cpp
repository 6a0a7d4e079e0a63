#include "leave_question.h"
#include "core/app_engine.h"
#include "dialogs.h"
#include "l10n/texts.h"

Task<bool> LeaveQuestion::agrees() {
    const AppEngine &engine = AppEngine::of(this);
    const auto &usual = engine.provided<Texts>()->common();
    return confirm(*engine.provided<Router>(), {.title = title_.isEmpty() ? usual.unsavedChangesTitle() : title_,
                                                .message = message_.isEmpty() ? usual.unsavedChangesDescription() : message_,
                                                .confirmLabel = confirmLabel_.isEmpty() ? usual.leave() : confirmLabel_});
}
