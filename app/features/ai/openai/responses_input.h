#pragma once
#include "chat_turn.h"

/// The body of a request for a reply. Nothing when nobody asks, or when it is too long for the
/// model, even without older questions.
std::optional<Json> buildResponsesRequest(const ChatTurnRequest &question, AiModel model);
