#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// Explains a word, with examples.
ModelReply aboutWord(const Question &question, const QString &word, bool korean);
/// Explains a word, or the words of a sentence.
ModelReply aboutText(const Question &question, const QString &text, bool korean);
/// Explains the word that means this in English or Korean.
ModelReply aboutTranslation(const Question &question, const QString &text, bool korean);
/// Explains a word in romaji.
ModelReply aboutRomaji(const Question &question, const QString &text, bool korean);
/// Proposes to add the words of the previous reply.
ModelReply addWords(const Question &question, const QString &, bool korean);

}  // namespace dev
