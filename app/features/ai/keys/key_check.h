#pragma once
#include "chat_turn.h"
#include "core/task.h"
#include <stop_token>

class Session;

/// Has the provider answer one word with the key. Nothing when it does, or what speaks against the
/// key.
Task<std::optional<InferFailure>> checkKey(
    Session &session, AiProvider provider, QString key, std::stop_token stop);
