#pragma once
#include "core/date_time.h"
#include "memory_state.h"

/// Learning state of a word. The server uses the same numbers.
enum class CardState { New, Learning, Review, Relearning };

/// The schedule of a word and the state that it is derived from.
struct StudyProgress {
    Moment nextReview;
    double intervalDays = 0;
    qint64 reviewCount = 0;  // as counted by the server
    std::optional<Moment> lastReviewedAt = {};
    double stability = 0;  // undefined for new words, like the difficulty
    double difficulty = 0;
    qint64 elapsedDays = 0;
    qint64 scheduledDays = 0;
    qint64 learningSteps = 0;  // current step while learning or relearning
    qint64 lapses = 0;         // number of times the word was forgotten after learning
    CardState cardState = CardState::New;
};

/// Applies a rating.
StudyProgress reviewCard(const StudyProgress &before, Rating rating, Moment now);
