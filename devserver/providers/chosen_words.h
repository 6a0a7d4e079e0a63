#pragma once
#include "devserver/providers/sentence_words.h"

namespace dev {

/// Those of the words that a request means, such as "Save the first two", "all but eye drops" or
/// "目薬만 추가해 줘". All if it chooses none, and an empty list if it chooses others.
std::vector<SentenceWord> chosenFrom(
    const std::vector<SentenceWord> &words, const QString &request);

}  // namespace dev
