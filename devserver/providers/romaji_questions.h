#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// The question with the romaji that it asks about in kana: "What does か mean?" for "What does ka
/// mean?". English words such as "no" and "made" stay, unless people ask what they mean.
std::string withRomajiInKana(const Question &question);

}  // namespace dev
