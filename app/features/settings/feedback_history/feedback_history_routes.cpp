#include "feedback_history.h"
#include "routes.h"

RouteTable feedbackHistoryRoutes() {
    return {
        {"/settings/report-history", "Settings/FeedbackHistory/FeedbackHistoryPage",
            ownModel<FeedbackHistory>, Page::Above},
    };
}
