#include "app.h"
#include "routes.h"
#include "welcome.h"

RouteTable welcomeRoutes() {
    return {
        {"/welcome", "Welcome/WelcomePage",
            [](App &app, auto &) -> PageModel { return std::make_unique<Welcome>(app); },
            Page::Above},
    };
}
