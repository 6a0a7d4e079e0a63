#pragma once
#include "devserver/core/message.h"

namespace dev {

/// The verbs and adjectives of which the whole text may be a form, the most likely one first:
/// いって belongs to いう and いく. {"base", "inflection", "isLikely"}, the second as in the
/// dictionary's codes, the last if the text is rather this than another word.
std::vector<Json> dictionaryFormsOf(const std::string &text);

}  // namespace dev
