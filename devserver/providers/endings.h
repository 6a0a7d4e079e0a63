#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// Explains a particle, an ending or a pattern, if the question is about one. None otherwise.
std::optional<ModelReply> aboutEnding(const Question &question, bool korean);

}  // namespace dev
