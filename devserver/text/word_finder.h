#pragma once
#include "devserver/text/lexicon.h"
#include <QMap>

namespace dev {

/// A word of a sentence, and how it is read there.
struct FoundWord {
    Term term;
    QString part, reading;  // part of speech
    qsizetype start, end;
    bool isName;
};

/// The words that learners look for in a sentence with these morphemes. Of some in kana, the whole
/// sentence may tell what is `heard` at their place.
std::vector<FoundWord> wordsOfSentence(const QString &text, std::vector<Morpheme> morphemes,
    const QMap<qsizetype, Morpheme> &heard = {});

}  // namespace dev
