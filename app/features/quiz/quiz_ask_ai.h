#pragma once
#include "domain/assistant/quiz_scope.h"
#include "quiz_session_state.h"

/// The context for the assistant: the current card, or the whole day after the last one. Nothing on
/// a day without cards.
std::optional<QuizScope> buildQuizAskAiScope(const QuizSessionState &state);
