#include "idiom_browser.h"
#include "routes.h"

RouteTable idiomRoutes() {
    return {
        {"/wordbooks/idioms", "Idioms/IdiomsPage", keptModel<IdiomBrowser>},
    };
}
