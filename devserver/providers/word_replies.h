#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// A word that is asked for in romaji, or by its meaning.
struct SoughtWord {
    std::string term;                         // to look up, such as かける
    std::string spelling = {}, reading = {};  // of its entry, unless any such word may be meant
    std::string verb = {};                    // 駐車する for "to park"
    bool isForm = false;      // only the word of which a form is asked for: 食べる for 먹었어요
    bool isDoubtful = false;  // a rare word, where people may well say another
    bool isTold = false;      // was explained before, so that only further examples are asked for
    std::vector<Json> others = {};  // that may be meant, such as 軽い beside 電気 for "light"
};

/// The first of several words with one meaning, see `sensesOf`.
SoughtWord oneOf(std::vector<Json> senses);

/// Other words of which only the learner knows whether they are meant.
std::string alternatives(const std::vector<Json> &words, bool korean);

/// Explains a word, with examples.
ModelReply aboutWord(const Question &question, const SoughtWord &word, bool korean);
/// Explains a word, or the words of a sentence.
ModelReply aboutText(const Question &question, const QString &text, bool korean);
/// Tells what people say, with its words.
ModelReply aboutPhrase(const Question &question, const std::string &phrase, bool korean);

}  // namespace dev
