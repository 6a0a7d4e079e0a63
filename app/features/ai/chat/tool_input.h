#pragma once
#include "chat_message.h"

/// Reads the arguments of a call. Null when they are no object.
Json parseToolInput(const std::string &text);
/// The arguments without what holds nothing. Models are asked for every argument, also for those
/// that are optional.
Json withoutOptionalNulls(const Json &schema, const Json &input);
/// What the model is told of its call. Without a result, that nothing was done.
Json toolResultJson(const ToolResultBlock *result);
