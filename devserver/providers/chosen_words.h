#pragma once
#include "devserver/providers/sentence_words.h"

namespace dev {

/// Those of the words that a request names: all for "Add them", some for "Add them without 猫" and
/// "첫 번째 것만 추가해 줘". None if it names others.
std::vector<SentenceWord> chosenFrom(
    const std::vector<SentenceWord> &words, const QString &request);

}  // namespace dev
