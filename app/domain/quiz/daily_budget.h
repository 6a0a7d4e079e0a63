#pragma once

/// How many cards today's quiz may still hold.
int computeSessionBudget(int sessionSize, int newToday, int reviewsToday);

/// How many of them are kept for new words, though more words are due. At least one due word always
/// has a place.
int reserveNewSlots(int limit, bool manualMix, int newCardRatio, int dueCount);
