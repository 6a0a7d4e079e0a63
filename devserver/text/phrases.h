#pragma once
#include "devserver/text/morphemes.h"

namespace dev {

/// Finds phrases whose words are apart, as in 汗をいっぱいかく. If the verb is in kana, also those
/// whose noun is the topic, as in かみは　ながい, or comes last, as in ながい　かみ.
void joinPhrases(std::vector<Morpheme> &morphemes, const QList<qsizetype> &breaks);

}  // namespace dev
