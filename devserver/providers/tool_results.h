#pragma once
#include "devserver/providers/model.h"

namespace dev {

ModelReply callTool(std::string name, Json input, std::string text = {});

/// The result of the last call of this tool.
Json resultOf(const Question &question, const char *tool);
/// This list in the result. None if the lookup failed.
std::optional<Json> listFrom(const Question &question, const char *tool, const char *list);
/// The lists of all calls, as of several pages.
Json allOf(const Question &question, const char *tool, const char *list);
std::string textOf(const Json &value, const char *name);

std::string tableOf(const Json &words, bool korean);
std::string failure(bool korean);
/// Says so if there are more words than can be told at once.
std::string restOf(size_t count, size_t most, bool korean);

}  // namespace dev
