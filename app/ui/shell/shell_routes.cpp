#include "routes.h"
#include "shell.h"
#include "ui/assistant/assistant_tab_entry.h"

RouteTable shellRoutes() {
    return {
        {"tabs", "Shell/ShellPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<Shell>(app.router, app.auth,
                    app.session->service<QuizDueCount>(),
                    app.session->service<AssistantTabEntry>());
            },
            Page::Above},
    };
}
