#include "shell.h"
#include "data/auth/auth_controller.h"
#include "data/local/persistent_queue.h"
#include "domain/assistant/chat_scope.h"
#include "ui/assistant/assistant_tab_entry.h"

static constexpr int assistantTab = 2, gameTab = 5;

Shell::Shell(Router &router, AuthController &auth, QuizDueCount &dueCount,
    AssistantTabEntry &assistantEntry, const Preferences &preferences)
    : router_(router),
      auth_(auth),
      dueCount_(dueCount),
      assistantEntry_(assistantEntry),
      preferences_(preferences) {
    connect(&preferences, &Preferences::unwrittenChanged, this, &Shell::unwrittenChanged);
    connect(&auth, &AuthController::changed, this, &Shell::learnerChanged);
}

bool Shell::emailUnverified() const {
    return !auth_.userId().isEmpty() && !auth_.state().user.emailVerified;
}

/// Not settings, which can be chosen again.
bool Shell::unwritten() const {
    return preferences_.isUnwritten(pendingKeyPrefix) ||
        preferences_.isUnwritten(conversationKeyPrefix);
}

static void endTyping(QQuickItem &page) {
    if (QQuickItem *field = page.scopedFocusItem()) field->setFocus(false);
}

/// The current tab returns to its root page, after confirmation if there are unsaved changes.
Task<> Shell::show(int tab) {
    if (tab == router_.tab()) {
        const bool agreed = co_await router_.confirmReset();
        if (!agreed || tab != router_.tab()) co_return;
    }
    const int left = router_.tab();
    if (left == gameTab && tab != left) endTyping(*router_.tabStack(left).top()->item());
    router_.selectTab(tab);
    if (tab == assistantTab && tab != left) assistantEntry_.bump();
}
