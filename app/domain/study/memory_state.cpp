/*
 * Computes how long a word is likely to be remembered, as a stability in days and a difficulty
 * from 1 to 10. The first rating alone gives the starting state. A later one estimates the chance
 * of recall from the days that have passed and picks one of three stability formulas, while
 * difficulty moves on its own.
 */
#include "memory_state.h"
#include <algorithm>
#include <cmath>

/// Default weights w0 to w20 of FSRS-6.
static constexpr double w[] = {0.2172, 1.1771, 3.2602, 16.1507, 7.0114, 0.57, 2.0966, 0.0069,
    1.5261, 0.112, 1.0178, 1.849, 0.1133, 0.3127, 2.2934, 0.2191, 3.0004, 0.7536, 0.3332, 0.1437,
    0.2};

static double heldDifficulty(double difficulty) { return std::clamp(difficulty, 1.0, 10.0); }
static double heldStability(double stability) { return std::max(stability, 0.001); }

static double firstDifficulty(Rating rating) {
    return w[4] - std::exp(w[5] * (int(rating) - 1)) + 1;
}

static double nextDifficulty(double difficulty, Rating rating) {
    const double moved = difficulty - w[6] * (int(rating) - 3) * (10 - difficulty) / 9;
    // At difficulty 10 the factor `10 - difficulty` is 0 and no rating moves it. Only this small
    // pull towards the start for Easy, about 2.48, brings it down, to 9.95.
    return heldDifficulty(w[7] * firstDifficulty(Rating::Easy) + (1 - w[7]) * moved);
}

/// Probability of recall after a number of days.
static double retrievability(double stability, qint64 days) {
    // The factor makes recall exactly 0.9 when `days` equals `stability`, whatever the decay is.
    const double decay = -w[20], factor = std::pow(0.9, 1 / decay) - 1;
    return std::pow(1 + factor * double(days) / stability, decay);
}

static double stabilityOnSameDay(double stability, Rating rating) {
    const double growth = std::exp(w[17] * (int(rating) - 3 + w[18])) * std::pow(stability, -w[19]);
    return stability * (rating >= Rating::Good ? std::max(growth, 1.0) : growth);
}

static double stabilityAfterLapse(const MemoryState &memory, double recall) {
    const auto [stability, difficulty] = memory;
    const double lapsed = w[11] * std::pow(difficulty, -w[12]) *
        (std::pow(stability + 1, w[13]) - 1) * std::exp(w[14] * (1 - recall));
    // The cap divides by about 1.285, so 10 days become at most 7.8 after a lapse.
    return std::min(lapsed, stability / std::exp(w[17] * w[18]));
}

static double stabilityAfterRecall(const MemoryState &memory, Rating rating, double recall) {
    const auto [stability, difficulty] = memory;
    const double weight = rating == Rating::Hard ? w[15] : rating == Rating::Easy ? w[16] : 1;
    // Growth is 0 at a recall of 1 and rises as recall falls.
    const double growth = std::exp(w[8]) * (11 - difficulty) * std::pow(stability, -w[9]) *
        (std::exp(w[10] * (1 - recall)) - 1);
    return stability * (1 + growth * weight);
}

MemoryState firstMemory(Rating rating) {
    return {.stability = w[int(rating) - 1], .difficulty = heldDifficulty(firstDifficulty(rating))};
}

MemoryState nextMemory(const MemoryState &memory, Rating rating, qint64 daysSince) {
    // A stability of 0 would be a divisor in `retrievability`, so it is raised first.
    const MemoryState held{.stability = heldStability(memory.stability),
        .difficulty = heldDifficulty(memory.difficulty)};
    const double recall = retrievability(held.stability, std::max<qint64>(daysSince, 0));
    // The same day is tested first: forgetting a word then doesn't count as a lapse here.
    const double stability = daysSince < 1 ? stabilityOnSameDay(held.stability, rating)
        : rating == Rating::Again          ? stabilityAfterLapse(held, recall)
                                           : stabilityAfterRecall(held, rating, recall);
    return {.stability = heldStability(stability),
        .difficulty = nextDifficulty(held.difficulty, rating)};
}
