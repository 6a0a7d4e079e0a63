#include "devserver/routes/routes.h"

namespace dev {

std::vector<Route> deviceRoutes() {
    return {
        {"POST", "/v1/notifications/push-tokens",
            [](Call &call) {
                call.run("replace into pushTokens values (:token, :me, :platform, :locale)");
                return Json{{"ok", true}};
            }},
        {"DELETE", "/v1/notifications/push-tokens",
            [](Call &call) {
                call.run("delete from pushTokens where token = :token and userId = :me");
                return 204;
            }},
        {"POST", "/v1/telemetry/ai", [](Call &) { return 204; }},
    };
}

}  // namespace dev
