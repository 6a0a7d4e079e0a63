#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// A word that is asked for in romaji, or by its meaning.
struct SoughtWord {
    std::string term;                         // to look up, such as かける
    std::string spelling = {}, reading = {};  // of its entry, unless any such word may be meant
    std::string verb = {};                    // 駐車する for "to park"
    bool isForm = false;  // only the word of which a form is asked for: 食べる for 먹었어요
};

/// Explains a word, with examples.
ModelReply aboutWord(const Question &question, const SoughtWord &word, bool korean);
/// Explains a word, or the words of a sentence.
ModelReply aboutText(const Question &question, const QString &text, bool korean);
/// None if the question is another, or the dictionary lacks the word.
std::optional<SoughtWord> wordAskedFor(const Question &question);
/// Proposes to add the words that the request names, or else those of the previous reply.
ModelReply addWords(const Question &question, bool korean);

}  // namespace dev
