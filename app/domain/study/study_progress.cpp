/*
 * Schedules a word after a rating. `reviewCard` first updates the memory state, and `next` then
 * turns the new stability and the old card state into a wait: minutes while steps remain,
 * otherwise whole days.
 */
#include "study_progress.h"
#include <algorithm>
#include <cmath>
#include <span>

using namespace std::chrono_literals;
using std::chrono::days, std::chrono::seconds;

// The development server finds out by them when a rating was given: `given` in reviews.cpp.
static constexpr seconds learningSteps[] = {1min, 10min}, relearningSteps[] = {10min};

/// The next state: another learning step, or a review after some days.
struct Next {
    CardState state;
    qint64 step;
    seconds wait;
};

static Next review(double stability) {
    // The cap comes before rounding, since `lround` can't represent a huge stability. The wait is
    // 1 to 36500 days.
    return {CardState::Review, 0,
        days(std::clamp(std::lround(std::min(stability, 36500.0)), 1L, 36500L))};
}

static Next step(CardState state, std::span<const seconds> steps, qint64 current, Rating rating,
    double stability) {
    // A stored step may lie beyond the current list. It then counts as finished, unless the rating
    // is Again.
    const qint64 at = std::clamp<qint64>(current, 0, std::ssize(steps));
    const qint64 next = rating == Rating::Again ? 0 : rating == Rating::Good ? at + 1 : at;
    if (rating == Rating::Easy || next >= std::ssize(steps)) return review(stability);
    if (rating != Rating::Hard || at > 0) return {state, next, steps[next]};
    // Hard on the first step waits 5.5 minutes with steps of 1 and 10, and 15 minutes with a
    // single step of 10.
    return {state, 0, steps.size() == 1 ? steps[0] * 3 / 2 : (steps[0] + steps[1]) / 2};
}

static Next next(const StudyProgress &before, Rating rating, double stability) {
    switch (before.cardState) {
    case CardState::Review:
        return rating == Rating::Again ? Next{CardState::Relearning, 0, relearningSteps[0]}
                                       : review(stability);
    case CardState::Relearning:
        return step(
            CardState::Relearning, relearningSteps, before.learningSteps, rating, stability);
    default:
        return step(CardState::Learning, learningSteps, before.learningSteps, rating, stability);
    }
}

StudyProgress reviewCard(const StudyProgress &before, Rating rating, Moment now) {
    const auto since = now - before.lastReviewedAt.value_or(now);
    // Part of a day is cut off, so 23 hours count as 0 and lead to the same-day formula. So does a
    // clock that was set back.
    const qint64 daysSince = std::max<qint64>(std::chrono::duration_cast<days>(since).count(), 0);
    const MemoryState memory = before.cardState == CardState::New
        ? firstMemory(rating)
        : nextMemory(
              {.stability = before.stability, .difficulty = before.difficulty}, rating, daysSince);
    const auto [state, step, wait] = next(before, rating, memory.stability);

    // The copy keeps what isn't set below, such as `reviewCount`.
    StudyProgress after = before;
    after.nextReview = now + wait;
    // Waits of minutes become 0 days.
    after.scheduledDays = std::chrono::duration_cast<days>(wait).count();
    after.intervalDays = double(after.scheduledDays);
    after.lastReviewedAt = now;
    after.stability = memory.stability;
    after.difficulty = memory.difficulty;
    after.elapsedDays = daysSince;
    after.learningSteps = step;
    // Again while relearning is no further lapse.
    after.lapses += before.cardState == CardState::Review && rating == Rating::Again;
    after.cardState = state;
    return after;
}
