#include "app.h"
#include "idiom_browser.h"
#include "routes.h"
#include "session.h"

RouteTable idiomRoutes() {
    return {
        {"/wordbooks/idioms", "Idioms/IdiomsPage",
            [](App &app, auto &) -> PageModel { return app.session->the<IdiomBrowser>(); }},
    };
}
