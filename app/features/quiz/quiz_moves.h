#pragma once
#include "quiz_session_state.h"

// Pure functions for the navigation in a quiz.

/// Proceeds to the next card or the report.
void leaveCard(QuizSessionState &quiz);
/// Returns to the previous card. Before the first one are the cards answered earlier on this day.
void stepBack(QuizSessionState &quiz);
void stepForward(QuizSessionState &quiz);
/// Removes a deleted word, unless it was already rated.
void removeWord(QuizSessionState &quiz, const QString &wordId);
/// Updates an edited word. `id` is that of its cards: a word of others that was copied since has
/// another one.
void updateWord(QuizSessionState &quiz, const QString &id, const WordResponse &word);
/// Updates a word and, unless it was rated here, its progress.
void updateCard(QuizSessionState &quiz, const DueCard &known);
/// A quiz for a new day with the remaining cards. `today` is by the device's clock.
QuizSessionState restOn(const QString &today, const QuizSessionState &quiz);

/// The answer on the current card, as it is stored. Word cards only have a rating.
std::optional<ReviewSnapshot> answerOf(const QuizSessionState &quiz);
