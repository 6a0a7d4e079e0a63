#include "build_review.h"

static std::optional<Moment> momentOf(const std::optional<DateTime> &time) {
    return time ? std::optional(time->moment()) : std::nullopt;
}

static StudyProgress progressOf(const StudyProgressResponse &known) {
    return {
        .nextReview = known.nextReview.moment(),
        .intervalDays = known.intervalDays,
        .reviewCount = known.reviewCount,
        .lastReviewedAt = momentOf(known.lastReviewedAt),
        .stability = known.stability,
        .difficulty = known.difficulty,
        .elapsedDays = known.elapsedDays,
        .scheduledDays = known.scheduledDays,
        .learningSteps = known.learningSteps,
        .lapses = known.lapses,
        .cardState = CardState(known.cardState),
    };
}

/// Words are asked once a study day, from its beginning on, and so often some hours early. That
/// counts as on time, after a day at least: otherwise they would be learnt more slowly. A word that
/// was put back to learning is due long before its schedule, of which only the time so far counts.
static StudyProgress asDue(StudyProgress known, Moment now) {
    using std::chrono::days;
    const auto early = std::max(known.nextReview - now, Moment::duration());
    if (known.lastReviewedAt && early < days(1))
        known.lastReviewedAt = std::min(*known.lastReviewedAt - early, now - days(1));
    return known;
}

RecordReviewRequest buildReview(const DueCard &card, QString cardType, Moment now, Rating rating,
    std::optional<ReviewSnapshot> snapshot) {
    const StudyProgress next = reviewCard(asDue(progressOf(card.progress), now), rating, now);
    return {
        .cardState = int(next.cardState),
        .cardType = cardType,
        .difficulty = next.difficulty,
        .easeFactor = 2.5,
        .elapsedDays = next.elapsedDays,
        .intervalDays = next.intervalDays,
        .lapses = next.lapses,
        .learningSteps = next.learningSteps,
        .nextReview = next.nextReview,
        .quality = int(rating),
        .scheduledDays = next.scheduledDays,
        .snapshot = snapshot,
        .stability = next.stability,
        .wordId = card.word.id,
    };
}
