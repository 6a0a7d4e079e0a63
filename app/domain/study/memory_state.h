#pragma once
#include <QtGlobal>

/// How well the learner says a word was remembered. The server knows the numbers as "quality".
enum class Rating { Again = 1, Hard, Good, Easy };

/// How firmly a word sits, by the FSRS-6 model: in `stability` days the chance to recall it falls
/// to 90 %.
struct MemoryState {
    double stability = 0;
    double difficulty = 0;
};

/// The memory of a word that is rated for the first time.
MemoryState firstMemory(Rating rating);
/// What a rating makes of a memory so many whole days after the last one.
MemoryState nextMemory(const MemoryState &memory, Rating rating, qint64 daysSince);
