/*
 * Maps the settings path to its page and makes its SettingsHub from the application's account and
 * settings.
 */
#include "app.h"
#include "routes.h"
#include "settings_hub.h"

RouteTable settingsRoutes() {
    return {
        {"/settings", "Settings/SettingsPage", [](App &app, auto &) -> PageModel { return std::make_unique<SettingsHub>(app.auth, app.settings); }},
    };
}
