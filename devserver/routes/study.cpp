#include "devserver/routes/routes.h"

namespace dev {

std::vector<Route> studyRoutes() {
    return {
        {"GET", "/v1/study/due-count", [](Call &) { return Json{{"count", 0}}; }},
    };
}

}
