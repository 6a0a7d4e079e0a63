#pragma once

/// How often each rating was given, and how many words were mastered in between.
struct RatingCounts {
    int again = 0, hard = 0, good = 0, easy = 0, mastered = 0;
};

/// The response score of these ratings, from 0 to 100.
int computeWeightedAccuracy(const RatingCounts &counts);
