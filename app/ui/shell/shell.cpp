#include "shell.h"
#include "data/auth/auth_controller.h"
#include "routing/nav_guards.h"

Shell::Shell(Router &router, NavGuards &guards, QuizDueCount &dueCount, AuthController &auth)
    : router_(router), guards_(guards), dueCount_(dueCount), auth_(auth) {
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
    router_.selectTab(tab);
}
