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
            ownModel<AssistantSettings>, Page::Above},
        {"/settings/ai-stats", "Settings/Assistant/AssistantUsagePage", ownModel<AssistantUsage>,
            Page::Above},
        formerly("/settings/ai-recovery-key"),
        formerly("/settings/ai-recovery-restore"),
    };
}
