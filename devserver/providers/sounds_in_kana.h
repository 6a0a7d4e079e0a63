#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// The question with the Japanese in kana that it has in romaji or Hangul: "What does か mean?" for
/// "What does ka mean?", and すみません for 스미마센. English words such as "no" and "made" stay,
/// unless people ask what they mean.
std::string withSoundsInKana(const Question &question);

}  // namespace dev
