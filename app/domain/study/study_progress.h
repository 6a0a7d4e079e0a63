#pragma once
#include "core/date_time.h"
#include "memory_state.h"

/// Where a word stands on its way into memory. The server knows the numbers.
enum class CardState { New, Learning, Review, Relearning };

/// When a word is asked next, and what that follows from.
struct StudyProgress {
    Moment nextReview;
    double intervalDays = 0;
    qint64 reviewCount = 0;  // as the server counts
    std::optional<Moment> lastReviewedAt = {};
    double stability = 0;  // these two mean nothing while the word is new
    double difficulty = 0;
    qint64 elapsedDays = 0;
    qint64 scheduledDays = 0;
    qint64 learningSteps = 0;  // the step of a word that is learnt or learnt again
    qint64 lapses = 0;         // how often the word was forgotten after it had been learnt
    CardState cardState = CardState::New;
};

/// What a rating at this moment makes of the progress.
StudyProgress reviewCard(const StudyProgress &before, Rating rating, Moment now);
