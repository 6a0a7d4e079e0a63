#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// Proposes to add the words that the request names, or else those of the previous reply.
ModelReply addWords(const Question &question, bool korean);

}  // namespace dev
