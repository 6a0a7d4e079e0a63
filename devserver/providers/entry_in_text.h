#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// The entry that the scan of a text offers for one of its words, in the language of the reply:
/// {"term", "reading", "meaning", "usual", "sought"}. "usual" is its main meaning, and "sought"
/// what finds it. Null if the dictionary only has others.
Json entryInText(const Question &question, const Json &word, bool isReadingGiven);

}  // namespace dev
