#include "shell.h"
#include "data/auth/auth_controller.h"
#include "domain/assistant/assistant_tab_entry.h"
#include "routing/nav_guards.h"

static constexpr int assistantTab = 2;

Shell::Shell(Router &router, NavGuards &guards, AuthController &auth, QuizDueCount &dueCount, AssistantTabEntry &assistantEntry)
    : router_(router), guards_(guards), auth_(auth), dueCount_(dueCount), assistantEntry_(assistantEntry) {
    connect(&auth, &AuthController::changed, this, &Shell::learnerChanged);
}

bool Shell::emailUnverified() const { return !auth_.userId().isEmpty() && !auth_.state().user.emailVerified; }

/// The present tab returns to its first page, unless the page it shows objects.
Task<> Shell::show(int tab) {
    if (tab == router_.tab()) {
        const auto ask = guards_.guardFor(tab);
        if (ask) {
            const bool agreed = co_await ask();
            if (!agreed || tab != router_.tab()) co_return;
        }
    }
    const bool entered = tab != router_.tab();
    router_.selectTab(tab);
    if (entered && tab == assistantTab) assistantEntry_.bump();
}
