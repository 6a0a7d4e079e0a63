#pragma once
#include "ai_error.h"

/// What a refusal of OpenAI means, by its status and what it says of the error.
AiError openAiRefusal(int status, const Json &error);
/// What an error in the middle of an answer means.
AiError openAiInterruption(const Json &error);
