#include "manual.h"
#include "routes.h"

RouteTable manualRoutes() {
    return {
        {"/settings/manual", "Manual/ManualPage", ownModel<Manual>, Page::Above},
        {"/settings/manual/safari", "Manual/ExtensionGuidePage", {}, Page::Above},
    };
}
