#pragma once
#include "data/api/study_cards.h"
#include "domain/study/study_progress.h"

/// Applies a rating to a card. The caller adds review ID and study day.
RecordReviewRequest buildReview(const DueCard &card, QString cardType, Moment now, Rating rating,
    std::optional<ReviewSnapshot> snapshot = {});
