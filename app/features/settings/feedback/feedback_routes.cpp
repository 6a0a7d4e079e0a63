#include "app.h"
#include "feedback_history.h"
#include "routes.h"
#include "session.h"

RouteTable feedbackRoutes() {
    return {
        {"/settings/report-history", "Settings/Feedback/FeedbackHistoryPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<FeedbackHistory>(app.session->api);
            },
            Page::Above},
    };
}
