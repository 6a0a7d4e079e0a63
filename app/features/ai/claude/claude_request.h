#pragma once
#include "features/ai/chat/chat_turn.h"

/// Builds a request for a reply. Returns nothing if it exceeds the context window even without
/// older questions. All requests for the same question start with identical bytes: the provider
/// rejects thinking blocks in another context.
std::optional<Json> buildClaudeRequest(const ChatTurnRequest &question, AiModel model);
