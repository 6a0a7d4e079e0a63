#pragma once
#include "core/view_model.h"
#include "data/local/survey_dismissals.h"
#include "data/repositories/feedback_repository.h"

class Session;

struct SurveysState {
    VALUE(SurveysState)
    QML_VALUE_TYPE(surveysState)
    OPTIONAL(int, due);  // after how many days of use the learner is asked now
};

/// Knows which survey is due, and takes the answers.
class Surveys : public ViewModel {
    VIEW_MODEL(SurveysState)
public:
    explicit Surveys(Session &session);
    /// A survey that was put away comes back after some hours, when the learner comes by.
    Q_INVOKABLE void look();
    Q_INVOKABLE void dismiss();
    Task<> submit(int milestone, SurveySubmitRequest answers);

private:
    Task<> load(Run) override;
    FeedbackRepository &feedback_;
    SurveyDismissals dismissals_;
    std::optional<int> due_;
};
