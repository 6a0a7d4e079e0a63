#pragma once
#include "chat_message.h"

/// Parses the arguments of a tool call. Null unless they are an object.
Json parseToolInput(const std::string &text);
/// Removes optional arguments that are null. Strict tools require models to send all of them.
Json withoutOptionalNulls(const Json &schema, const Json &input);
/// The result for the model. Without one, it says that nothing was done.
Json toolResultJson(const ToolResultBlock *result);
