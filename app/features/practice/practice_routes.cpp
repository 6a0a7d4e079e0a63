#include "practice_session.h"
#include "routes.h"

RouteTable practiceRoutes() {
    return {
        {"/words/random-practice", "Practice/PracticePage",
            [](App &app, const Location &at) -> PageModel {
                return std::make_unique<PracticeSession>(*app.session,
                    PracticeScope{at.query.queryItemValue("wordbookId", QUrl::FullyDecoded)});
            }},
    };
}
