#pragma once
#include "devserver/providers/sentence_words.h"

namespace dev {

/// The words that a request to add some means: its own, or else those of an earlier message, as in
/// "Add it", "메일에 나온 단어 전부 추가해 줘" and "会う 빼고 다 추가해 줘". Empty if none fit.
std::vector<SentenceWord> wordsToAdd(const Question &question);

}  // namespace dev
