#pragma once
#include "devserver/core/json.h"

namespace dev {

/// How a meaning may write a text: {"meaning", "rest"}. The first is the text itself, the others
/// are for inflected words, and the less likely ones have a greater rest: eyes is eye, tired tire,
/// woke up wake up, and phone numbers phone number. Only some of them exist.
nlohmann::json englishForms(const std::string &text);

/// The same for each word of a phrase, beginning with the last: "play the piano" is ピアノ and
/// 弾く.
nlohmann::json englishWords(const std::string &text);

}  // namespace dev
