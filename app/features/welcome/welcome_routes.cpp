/*
 * Connects the welcome address to its page and model.
 */
#include "routes.h"
#include "welcome.h"

RouteTable welcomeRoutes() {
    return {
        {"/welcome", "Welcome/WelcomePage", ownModel<Welcome>, Page::Above},
    };
}
