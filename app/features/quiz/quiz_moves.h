#pragma once
#include "quiz_session_state.h"

// What a step of the learner makes of the quiz.

/// The card on screen is done with: the next one, or the report.
void leaveCard(QuizSessionState &quiz);
/// To the card before; before the first one come the earlier cards of the day.
void stepBack(QuizSessionState &quiz);
void stepForward(QuizSessionState &quiz);
/// The word is no more: it is passed over, unless the learner is done with it.
void leaveOut(QuizSessionState &quiz, const QString &wordId);
/// The learner has mended the word.
void takeOver(QuizSessionState &quiz, const WordResponse &word);

/// What is kept of the answer to the card on screen. Nothing of a word card: it has no more than a
/// rating.
std::optional<ReviewSnapshot> answerOf(const QuizSessionState &quiz);
