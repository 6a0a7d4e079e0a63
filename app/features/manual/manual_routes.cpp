#include "app.h"
#include "manual.h"
#include "routes.h"

RouteTable manualRoutes() {
    return {
        {"/settings/manual", "Manual/ManualPage",
            [](App &app, auto &) -> PageModel { return std::make_unique<Manual>(app); },
            Page::Above},
        {"/settings/manual/safari", "Manual/ExtensionGuidePage",
            [](App &, auto &) -> PageModel { return {}; }, Page::Above},
    };
}
