#pragma once
#include "chat_turn.h"

/// A tool as the provider wants it described: limits are told in words.
Json toClaudeTool(const ChatToolDef &tool);
