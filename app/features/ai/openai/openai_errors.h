#pragma once
#include "features/ai/chat/ai_error.h"

/// Classifies an error response of OpenAI.
AiError openAiHttpError(int status, const Json &error);
/// Classifies an error event in a stream.
AiError openAiStreamError(const Json &error);
