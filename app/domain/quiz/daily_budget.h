#pragma once

/// The number of cards left for today's quiz.
int computeSessionBudget(int sessionSize, int newToday, int reviewsToday);

/// The number of cards reserved for new words. Leaves at least one for due words.
int reserveNewSlots(int limit, bool manualMix, int newCardRatio, int dueCount);
