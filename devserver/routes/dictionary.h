#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The dictionary entries that `where` picks from `e`, each as the application reads it.
std::vector<Json> entriesOf(const Call &call, const std::string &where);

std::string hiragana(QString katakana);

/// A word in a text: {"base", "pos", "reading", "line", "start", "end", "covered"}. "start" and
/// "end" count UTF-16 units, "reading" is that of the base form and "covered" that of the text
/// itself.
std::vector<Json> wordsIn(const std::vector<std::string> &lines);

}  // namespace dev
