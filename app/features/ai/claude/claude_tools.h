#pragma once
#include "features/ai/chat/chat_turn.h"

/// Converts a tool definition. Limits become part of the descriptions.
Json toClaudeTool(const ChatToolDef &tool);
