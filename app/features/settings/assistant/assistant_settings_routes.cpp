#include "assistant_settings.h"
#include "assistant_usage.h"
#include "routes.h"

/// Redirects from pages of earlier versions.
static Route formerly(const QString &path) {
    return {
        path, {}, {}, Page::Above, [](const Location &) { return QString("/settings/ai-model"); }};
}

RouteTable assistantSettingsRoutes() {
    return {
        {"/settings/ai-model", "Settings/Assistant/AssistantSettingsPage",
            [](App &app, const Location &at) -> PageModel {
                return std::make_unique<AssistantSettings>(
                    *app.session, at.query.hasQueryItem("backup"));
            },
            Page::Above},
        {"/settings/ai-stats", "Settings/Assistant/AssistantUsagePage", ownModel<AssistantUsage>,
            Page::Above},
        formerly("/settings/ai-recovery-key"),
        formerly("/settings/ai-recovery-restore"),
    };
}
