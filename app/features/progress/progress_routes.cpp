#include "quiz_history.h"
#include "quiz_history_day.h"
#include "quiz_history_practice.h"
#include "quiz_stats.h"
#include "routes.h"
#include "routing/locations.h"

using MissedCards = QList<QuizHistoryCardResponse>;

RouteTable progressRoutes() {
    return {
        {"/settings/quiz-stats", "Progress/QuizStatsPage", keptModel<QuizStats>, Page::Above},
        {"/settings/quiz-history", "Progress/QuizHistoryPage", keptModel<QuizHistory>, Page::Above},
        {"/settings/quiz-history/:date", "Progress/QuizHistoryDayPage",
            [](App &app, const Location &at) -> PageModel {
                return std::make_unique<QuizHistoryDay>(*app.session, at["date"]);
            },
            Page::Above},
        {"/settings/quiz-history/:date/practice", "Progress/QuizHistoryPracticePage",
            [](App &app, const Location &at) -> PageModel {
                return std::make_unique<QuizHistoryPractice>(
                    *app.session, at.extra.value<MissedCards>(), at["date"]);
            },
            Page::Above,
            [](const Location &at) {
                return at.extra.canConvert<MissedCards>() ? QString()
                                                          : Routes::quizHistoryDayFor(at["date"]);
            }},
    };
}
