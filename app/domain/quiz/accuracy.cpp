/*
 * Averages the ratings by weight: one Again and one Good give 25, and no ratings give 100.
 */
#include "accuracy.h"
#include <cmath>

int computeWeightedAccuracy(const RatingCounts &counts) {
    const auto [again, hard, good, easy, mastered] = counts;
    const double all = double(again) + hard + good + easy + mastered;
    return all == 0
        ? 100
        : int(std::lround((20.0 * hard + 50.0 * good + 80.0 * easy + 100.0 * mastered) / all));
}
