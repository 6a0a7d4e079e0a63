#pragma once
#include "devserver/core/message.h"
#include <QString>

namespace dev {

/// Converts ASCII to full width, as in the dictionary and for MeCab: Ｔシャツ.
QString inFullWidth(QString text);

/// The words in a text: {"base", "pos", "reading", "line", "start", "end", "covered", "isTerm"}.
/// "start" and "end" are in UTF-16 code units, "reading" is that of the base form, "covered" that
/// of the inflected form: it is empty if the word is only a guess. Names and grammar are no terms.
std::vector<Json> wordsIn(const std::vector<std::string> &lines);

}  // namespace dev
