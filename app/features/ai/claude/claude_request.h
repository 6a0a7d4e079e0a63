#pragma once
#include "chat_turn.h"

/// The body of a request for a reply. Nothing when it is too long for the model, even without older
/// questions. While one question is being answered, the beginning stays the same to the byte: the
/// provider refuses thoughts that belong to another one.
std::optional<Json> buildClaudeRequest(const ChatTurnRequest &question, AiModel model);
