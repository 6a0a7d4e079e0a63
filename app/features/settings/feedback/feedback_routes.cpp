#include "app.h"
#include "feedback_history.h"
#include "routes.h"

RouteTable feedbackRoutes() {
    return {
        {"/settings/report-history", "Settings/Feedback/FeedbackHistoryPage", [](App &app, auto &) -> PageModel { return std::make_unique<FeedbackHistory>(app.api); }, Page::Above},
    };
}
