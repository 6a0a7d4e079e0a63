#pragma once
#include "features/ai/chat/chat_turn.h"

/// Builds a request for a reply. Returns nothing if there is no question, or if it exceeds the
/// context window even without older questions.
std::optional<Json> buildResponsesRequest(const ChatTurnRequest &question, AiModel model);
