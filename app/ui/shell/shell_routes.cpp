#include "app.h"
#include "routes.h"
#include "session.h"
#include "shell.h"
#include "welcome.h"

RouteTable shellRoutes() {
    return {
        {"tabs", "Shell/ShellPage", [](App &app, auto &) -> PageModel {
             return std::make_unique<Shell>(app.router, app.auth, app.session->dueCount, app.session->assistantTabEntry);
         }, Page::Above},
        {"/welcome", "Shell/WelcomePage", [](App &app, auto &) -> PageModel {
             return std::make_unique<Welcome>(app.session->onboardingSeen, app.router, app.api);
         }, Page::Above},
    };
}
