#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// What the sentence makes of a word in kana: of いる a godan verb in いらない, and of sounds an
/// adjective in ガラガラの電車 and a verb in チンする.
std::string partOfSpeechIn(const QString &sentence, const Json &word);

/// The entry that the scan of a text offers for one of its words, in the language of the reply:
/// {"term", "reading", "meaning", "usual", "sought"}. "usual" is its main meaning, and "sought"
/// what finds it. Null if the dictionary only has others.
Json entryInText(const Question &question, const Json &word, bool isReadingGiven);

}  // namespace dev
