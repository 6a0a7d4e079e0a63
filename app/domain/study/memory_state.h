#pragma once
#include <QtGlobal>

/// Self-rating of a review, "quality" on the server.
enum class Rating { Again = 1, Hard, Good, Easy };

/// Memory state of the FSRS-6 model. `stability` is the number of days until the probability of
/// recall drops to 90 %.
struct MemoryState {
    double stability = 0;
    double difficulty = 0;
};

/// The state after the first rating.
MemoryState firstMemory(Rating rating);
/// The state after another rating. `daysSince` are whole days since the previous one.
MemoryState nextMemory(const MemoryState &memory, Rating rating, qint64 daysSince);
