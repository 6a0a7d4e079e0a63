/*
 * Limits today's cards and keeps some of them for new words.
 */
#include "daily_budget.h"
#include <algorithm>

int computeSessionBudget(int sessionSize, int newToday, int reviewsToday) {
    return std::max(sessionSize - newToday - reviewsToday, 0);
}

int reserveNewSlots(int limit, bool manualMix, int newCardRatio, int dueCount) {
    if (limit <= 1 || (!manualMix && dueCount < limit)) return 0;
    // With a limit of 10 and a ratio of 5 this gives 0, raised to 1.
    return std::clamp(limit * newCardRatio / 100, 1, limit - 1);
}
