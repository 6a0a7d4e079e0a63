#include "feedback_history.h"
#include "routes.h"

RouteTable feedbackRoutes() {
    return {
        {"/settings/report-history", "Settings/Feedback/FeedbackHistoryPage",
            ownModel<FeedbackHistory>, Page::Above},
    };
}
