#include "assistant_screen.h"
#include "routes.h"

RouteTable assistantRoutes() {
    return {
        {"/assistant", "Assistant/AssistantPage", ownModel<AssistantScreen>},
    };
}
