#include "app.h"
#include "assistant_screen.h"
#include "routes.h"
#include "session.h"

RouteTable assistantRoutes() {
    return {
        {"/assistant", "Assistant/AssistantPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<AssistantScreen>(*app.session);
            }},
    };
}
