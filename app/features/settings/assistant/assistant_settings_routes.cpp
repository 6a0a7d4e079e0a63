#include "app.h"
#include "assistant_settings.h"
#include "assistant_usage.h"
#include "routes.h"
#include "session.h"

/// What had a page of its own in earlier versions.
static Route formerly(const QString &path) {
    return {
        path, {}, {}, Page::Above, [](const Location &) { return QString("/settings/ai-model"); }};
}

RouteTable assistantSettingsRoutes() {
    return {
        {"/settings/ai-model", "Settings/Assistant/AssistantSettingsPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<AssistantSettings>(*app.session);
            },
            Page::Above},
        {"/settings/ai-stats", "Settings/Assistant/AssistantUsagePage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<AssistantUsage>(*app.session);
            },
            Page::Above},
        formerly("/settings/ai-recovery-key"),
        formerly("/settings/ai-recovery-restore"),
    };
}
