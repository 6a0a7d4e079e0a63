#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// A word as a sentence has it.
struct SentenceWord {
    std::string base, reading;
    std::string meaning = {};
    std::string usual = {};   // the main meaning of the entry, unless that is another word
    std::string sought = {};  // to look up, if the word itself finds others: 或る for ある
    std::string entry = {};   // its ID in the dictionary, if it is known
    bool isGuess = false;
    bool isCry = false;  // an interjection
    bool operator==(const SentenceWord &) const = default;
};

std::vector<SentenceWord> wordsOf(const Question &question, const QString &sentence);

}  // namespace dev
