#pragma once
#include "features/ai/chat/chat_turn.h"

/// Converts a tool definition to OpenAI's strict mode, in which all arguments are required.
/// Optional ones may be null.
Json toStrictResponsesTool(const ChatToolDef &tool);
