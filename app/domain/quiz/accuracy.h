#pragma once

/// How often each rating was given, and how many words were mastered in between.
struct RatingCounts {
    int again = 0, hard = 0, good = 0, easy = 0, mastered = 0;
};

/// Those of a day or a session.
RatingCounts ratingsOf(const auto &studied) {
    return {.again = studied.againCount,
        .hard = studied.hardCount,
        .good = studied.goodCount,
        .easy = studied.easyCount,
        .mastered = studied.masteredInSessionCount};
}

/// The response score of these ratings, from 0 to 100.
int computeWeightedAccuracy(const RatingCounts &counts);
