#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The dictionary entries `e` that the rest of a query selects, as in responses.
std::vector<Json> entriesOf(const Call &call, const std::string &rest);

/// How a meaning in either language may write a text, see `koreanForms` and `englishForms`.
Json meaningForms(const std::string &text);

/// Converts ASCII to full width, as in the dictionary and for MeCab: Ｔシャツ.
QString inFullWidth(QString text);

/// The words in a text: {"base", "pos", "reading", "line", "start", "end", "covered"}. "start" and
/// "end" are in UTF-16 code units, "reading" is that of the base form, "covered" that of the
/// inflected form.
std::vector<Json> wordsIn(const std::vector<std::string> &lines);

/// The verbs and adjectives of which the whole text may be a form, the most likely one first:
/// いって belongs to いう and いく. {"base", "inflection"}, the latter as in the dictionary's
/// codes.
std::vector<Json> dictionaryFormsOf(const std::string &text);

}  // namespace dev
