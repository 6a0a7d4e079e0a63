#pragma once
#include "devserver/core/message.h"

namespace dev {

/// The words of which the whole text may be a form, whether they exist or not: いって belongs to
/// いう and いく. {"base", "katakana", "kind", "endings"}: the base also in katakana, a pattern of
/// the dictionary's lines for words that inflect so, and how many endings the text has behind it.
std::vector<Json> dictionaryFormsOf(const std::string &text);

}  // namespace dev
