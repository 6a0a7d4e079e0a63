#pragma once
#include "devserver/text/morphemes.h"

namespace dev {

/// 使い of お使いになる as a verb.
Morpheme asVerb(const Morpheme &stem);

/// The morphemes of a sentence, without what MeCab often takes for something else. Somebody may
/// have written it in kana.
std::vector<Morpheme> morphemesOfSentence(const QString &text, bool isInKana);

}  // namespace dev
