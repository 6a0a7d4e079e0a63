#pragma once
#include "devserver/providers/word_replies.h"

namespace dev {

/// The word that the last reply explains. None if it explains none.
std::optional<SoughtWord> wordTold(const Question &question);

/// Answers what only makes sense after the last reply: "Another example", and "No, I meant the
/// bridge" after 箸.
std::optional<ModelReply> aboutLastReply(const Question &question, bool korean);

}  // namespace dev
