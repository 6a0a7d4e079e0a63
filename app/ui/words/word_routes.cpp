#include "app.h"
#include "routes.h"
#include "session.h"
#include "words_list.h"

RouteTable wordRoutes() {
    return {
        {"/words", "Words/WordsPage", [](App &app, auto &) -> PageModel { return app.session->the<WordsList>(); }},
    };
}
