#pragma once
#include "core/view_model.h"

class PendingReviewStore;
class QuizRepository;
class Session;

struct QuizDueCountState {
    VALUE(QuizDueCountState)
    QML_VALUE_TYPE(quizDueCountState)
    FIELD(int, count) = 0;
};

/// How many quiz cards are due. Asked again when it may have changed, and whenever the learner
/// comes back to the application.
class QuizDueCount : public ViewModel {
    VIEW_MODEL(QuizDueCountState)
public:
    explicit QuizDueCount(Session &session);
    /// The quiz knows better what is left while it runs.
    void countLocally(int count) { publish({.count = count}); }

private:
    Task<> load(Run) override;
    QuizRepository &quiz_;
    PendingReviewStore &unsent_;
};
