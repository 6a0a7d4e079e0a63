#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The words that a term of a text may be, by spelling, reading or meaning.
std::vector<Json> entriesInText(Call call, const std::string &term);

/// How a meaning in either language may write a text, see `koreanForms` and `englishForms`.
Json meaningForms(const std::string &text);

}  // namespace dev
