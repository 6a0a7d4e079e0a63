#include "app.h"
#include "data/local/onboarding_seen.h"
#include "domain/assistant/assistant_tab_entry.h"
#include "routes.h"
#include "session.h"
#include "shell.h"
#include "welcome.h"

RouteTable shellRoutes() {
    return {
        {"tabs", "Shell/ShellPage", [](App &app, auto &) -> PageModel {
             return std::make_unique<Shell>(app.router, app.auth, app.session->the<QuizDueCount>(), app.session->the<AssistantTabEntry>());
         }, Page::Above},
        {"/welcome", "Shell/WelcomePage", [](App &app, auto &) -> PageModel {
             return std::make_unique<Welcome>(app.session->the<OnboardingSeen>(), app.router, app.session->the<WordRepository>());
         }, Page::Above},
    };
}
