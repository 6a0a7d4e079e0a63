#pragma once
#include "chat_turn.h"

/// A tool as OpenAI takes it in its strict form, in which every argument is asked for: optional
/// ones may be null.
Json toStrictResponsesTool(const ChatToolDef &tool);
