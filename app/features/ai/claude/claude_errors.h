#pragma once
#include "ai_error.h"

/// What a refusal of Anthropic means, by its status and what it says of the error.
AiError claudeHttpError(int status, const Json &error);
/// What an error in the middle of an answer means.
AiError claudeStreamError(const Json &error);
