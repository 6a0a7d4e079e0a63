#pragma once
#include "core/view_model.h"
#include "data/repositories/study_repository.h"
#include "quiz_stats_data.h"

class PendingReviewStore;
class QuizRepository;
class Session;
class WordRepository;

/// The learner's statistics. Updated after each review.
class QuizStats : public ViewModel {
    VIEW_MODEL(QuizStatsData)
public:
    explicit QuizStats(Session &session);

private:
    Task<> load(Run) override;
    StudyRepository &study_;
    WordRepository &words_;
    QuizRepository &quiz_;
    PendingReviewStore &unsent_;
};
