#pragma once
#include "devserver/text/lexicon.h"

namespace dev {

/// A word of a sentence, and how it is read there.
struct FoundWord {
    Term term;
    QString part, reading;  // part of speech
    qsizetype start, end;
    bool isName;
};

/// The words that learners look for in a sentence with these morphemes.
std::vector<FoundWord> wordsOfSentence(const QString &text, std::vector<Morpheme> morphemes);

}  // namespace dev
