#pragma once
#include "domain/assistant/quiz_scope.h"
#include "quiz_session_state.h"

/// What the assistant can be asked about: the card on screen, or the whole day when no card is
/// left. Nothing on a day without cards.
std::optional<QuizScope> buildQuizAskAiScope(const QuizSessionState &state);
