#pragma once
#include "core/view_model.h"
#include "data/local/survey_dismissals.h"
#include "data/repositories/feedback_repository.h"

class Session;

struct SurveysState {
    VALUE(SurveysState)
    QML_VALUE_TYPE(surveysState)
    OPTIONAL(int, due);  // milestone of the current survey
};

/// Invitations to surveys, and their answers.
class Surveys : public ViewModel {
    VIEW_MODEL(SurveysState)
public:
    explicit Surveys(Session &session);
    /// Shows a dismissed invitation again after some hours.
    Q_INVOKABLE void update();
    Q_INVOKABLE void dismiss();
    Task<> submit(int milestone, SurveySubmitRequest answers);

private:
    Task<> load(Run) override;
    FeedbackRepository &feedback_;
    SurveyDismissals dismissals_;
    std::optional<int> due_;
};
