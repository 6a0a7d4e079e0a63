#include "devserver/routes/routes.h"

namespace dev {

static Response details(Call &call) {
    return call.found(
        R"(select clientName, expiresAt, requestId, status, userCode from extensionRequests
                         where requestId = :id and expiresAt > now() and (userId is null or userId = :me))");
}

static Response approve(Call &call) {
    details(call);
    call.run(
        "update extensionRequests set status = 'approved', userId = :me where requestId = :id");
    return details(call);
}

std::vector<Route> extensionRoutes() {
    return {
        {"GET", "/v1/extension-auth/requests/{id}", details},
        {"POST", "/v1/extension-auth/requests/{id}/approve", approve},
    };
}

}  // namespace dev
