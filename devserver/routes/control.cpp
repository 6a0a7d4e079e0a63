/*
 * Changes the running server through requests: it adds faults to the list in the shared backend,
 * empties that list, and moves the clock of the data forward.
 */
#include "devserver/routes/routes.h"

namespace dev {

static Response addFault(Call &call) {
    const auto &given = call.values;
    const auto drop = given.value("drop", "");
    // Each field may be left out and then gets a neutral default, such as no delay or an empty
    // path. Any `drop` other than "before" and "after" means none.
    call.backend.faults.push_back({.method = given.value("method", ""),
        .path = given.value("path", ""),
        .delay = std::chrono::milliseconds(given.value("delay", 0)),
        .status = given.value("status", 0),
        .body = given.value("body", ""),
        .retryAfter = given.value("retryAfter", 0),
        .drop = drop == "before" ? Fault::BeforeWork
            : drop == "after"    ? Fault::AfterWork
                                 : Fault::No,
        .times = given.value("times", -1)});
    return 204;
}

/// For manual tests. Automatic ones call the server object.
std::vector<Route> controlRoutes() {
    return {
        {"POST", "/faults", addFault, true},
        {"DELETE", "/faults",
            [](Call &call) {
                call.backend.faults.clear();
                return 204;
            },
            true},
        {"POST", "/clock",
            [](Call &call) {
                // The time is relative: two requests of 60 seconds add up to 120.
                call.backend.data.forward(std::chrono::seconds(call.values.value("seconds", 0)));
                return 204;
            },
            true},
    };
}

}  // namespace dev
