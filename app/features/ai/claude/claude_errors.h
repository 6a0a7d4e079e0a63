#pragma once
#include "features/ai/chat/ai_error.h"

/// Classifies an error response of Anthropic.
AiError claudeHttpError(int status, const Json &error);
/// Classifies an error event in a stream.
AiError claudeStreamError(const Json &error);
