#include "quiz_session.h"
#include "routes.h"

RouteTable quizRoutes() {
    return {
        {"/quiz", "Quiz/QuizPage", keptModel<QuizSession>},
    };
}
