#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The words of a text as `wordsIn` finds them. Pages with small readings above their kanji are
/// copied with these behind them: 学校がっこうへ行いく.
std::vector<Json> wordsOfCopiedText(const Call &call, const std::vector<std::string> &lines);

}  // namespace dev
