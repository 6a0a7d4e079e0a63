#pragma once
#include "data/api/study_cards.h"
#include "domain/study/study_progress.h"

/// What a rating makes of a card. Whoever sends it adds the review's identifier and the study day.
RecordReviewRequest buildReview(const DueCard &card, QString cardType, Moment now, Rating rating,
    std::optional<ReviewSnapshot> snapshot = {});
