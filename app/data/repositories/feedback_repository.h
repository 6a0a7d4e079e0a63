#pragma once
#include "data/api/account_api.h"
#include "data/api/feedback_api.h"
#include "data/api/quelta_api_client.h"

/// Feedback and surveys.
class FeedbackRepository {
public:
    explicit FeedbackRepository(QueltaApiClient &api) : api_(api) {}

    Task<> send(QString message, std::optional<FeedbackRequestCategory> category) {
        return api_.feedbackController().submitFeedback({category, message});
    }
    /// The learner's own feedback in pages. `before` is the cursor of the previous page.
    Task<AuthoredFeedbackHistoryPage> history(std::optional<QString> before,
        std::optional<AuthoredFeedbackKind> kind, std::optional<QString> text) {
        return api_.feedbackController().listAuthoredFeedbackHistory(before, kind, text);
    }
    Task<SurveyStatusResponse> surveyStatus() { return api_.surveyController().status(); }
    Task<SurveyResponse> submitSurvey(int milestone, SurveySubmitRequest answers) {
        return api_.surveyController().submitByMilestone(milestone, answers);
    }

private:
    QueltaApiClient &api_;
};
