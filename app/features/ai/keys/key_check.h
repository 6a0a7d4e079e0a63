#pragma once
#include "core/task.h"
#include "features/ai/chat/chat_turn.h"
#include <stop_token>

class Session;

/// Checks an API key with a minimal request. Returns nothing if it works.
Task<std::optional<InferFailure>> checkKey(
    Session &session, AiProvider provider, QString key, std::stop_token stop);
