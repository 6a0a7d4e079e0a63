#include "quiz_settings.h"
#include "routes.h"

RouteTable quizSettingsRoutes() {
    return {
        {"/settings/quiz", "Settings/Quiz/QuizSettingsPage",
            [](App &app, auto &at) -> PageModel {
                return std::make_unique<QuizSettings>(
                    *app.session, app.reminders, at.query.hasQueryItem("advanced"));
            },
            Page::Above},
    };
}
