#include "app.h"
#include "quiz_session.h"
#include "routes.h"
#include "session.h"

RouteTable quizRoutes() {
    return {
        {"/quiz", "Quiz/QuizPage",
            [](App &app, auto &) -> PageModel { return app.session->the<QuizSession>(); }},
    };
}
