#include "achievements_list.h"
#include "danger_zone.h"
#include "error_log_view_model.h"
#include "extension_connect.h"
#include "features/settings/read_aloud/read_aloud_settings.h"
#include "routes.h"
#include "routing/auth_guard.h"
#include "settings_view_model.h"

RouteTable settingsRoutes() {
    return {
        {"/settings", "Settings/SettingsPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<SettingsViewModel>(app.auth, *app.settings, *app.reports,
                    app.session->service<AiSetup>(), app.texts);
            }},
        {"/settings/read-aloud", "Settings/ReadAloudPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ReadAloudSettings>(
                    *app.settings, app.voicePacks, app.voice, app.ui);
            },
            Page::Above},
        {"/settings/achievements", "Settings/AchievementsPage", ownModel<AchievementsList>,
            Page::Above},
        {"/settings/danger-zone", "Settings/DangerZonePage", ownModel<DangerZone>, Page::Above},
        {"/settings/extension-connect/:requestId", "Settings/ExtensionConnectPage",
            [](App &app, auto &at) -> PageModel {
                return std::make_unique<ExtensionConnect>(
                    app.session->api, app.auth, at["requestId"]);
            },
            Page::Above,
            [](const Location &at) {
                return isExtensionConnectLocation(at.path) ? QString() : "/settings";
            }},
        {"/settings/about", "Settings/AboutPage", {}, Page::Above},
        {"/settings/licences", "Settings/LicencesPage", {}, Page::Above},
        {"/settings/data-sources", "Settings/DataSourcesPage", {}, Page::Above},
        {"/settings/error-log", "Settings/ErrorLogPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ErrorLogViewModel>(app.errorLog, app.ui);
            },
            Page::Above},
    };
}
