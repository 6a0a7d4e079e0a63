#pragma once
#include "devserver/providers/word_replies.h"

namespace dev {

/// The word or phrase for a meaning that the question asks for. None if it asks for another thing,
/// or there is none.
std::optional<SoughtWord> wordAskedFor(const Question &question);
std::optional<std::string> phraseAskedFor(const Question &question);
/// Says that there is none, if the question asks for a meaning.
std::optional<ModelReply> unknownMeaning(const Question &question, bool korean);

}  // namespace dev
