#pragma once
#include "ai_error.h"

/// What a refusal of OpenAI means, by its status and what it says of the error.
AiError openAiHttpError(int status, const Json &error);
/// What an error in the middle of an answer means.
AiError openAiStreamError(const Json &error);
