#pragma once
#include "ai_error.h"

/// What a refusal of Anthropic means, by its status and what it says of the error.
AiError claudeRefusal(int status, const Json &error);
/// What an error in the middle of an answer means.
AiError claudeInterruption(const Json &error);
