#pragma once

/// Number of ratings by kind, and of words mastered meanwhile: the Easy that masters one counts
/// with both.
struct RatingCounts {
    int again = 0, hard = 0, good = 0, easy = 0, mastered = 0;
    bool operator==(const RatingCounts &) const = default;
};

/// The ratings of a day or a session.
RatingCounts ratingsOf(const auto &studied) {
    return {.again = studied.againCount,
        .hard = studied.hardCount,
        .good = studied.goodCount,
        .easy = studied.easyCount,
        .mastered = studied.masteredInSessionCount};
}

/// Weighted average from 0 to 100.
int computeWeightedAccuracy(const RatingCounts &counts);
