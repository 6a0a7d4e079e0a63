#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// Explains a word, with examples.
ModelReply aboutWord(const Question &question, const QString &word, bool korean);
/// Explains a word, or the words of a sentence.
ModelReply aboutText(const Question &question, const QString &text, bool korean);
/// The word that is asked for in romaji, or by its meaning in English or Korean. Empty if the
/// question is another.
QString wordAskedFor(const Call &call, const QString &question);
/// Proposes to add the words of the previous reply.
ModelReply addWords(const Question &question, bool korean);

}  // namespace dev
