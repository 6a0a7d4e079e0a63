#include "devserver/providers/providers.h"
#include "devserver/routes/routes.h"

namespace dev {

std::vector<Route> providerRoutes() {
    return {
        {"POST", "/openai/v1/responses", askOpenAi, true},
        {"POST", "/claude/v1/messages", askClaude, true},
    };
}

}  // namespace dev
