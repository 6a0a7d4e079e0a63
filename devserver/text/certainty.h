#pragma once
#include "devserver/text/in_kanji.h"
#include "devserver/text/morphemes.h"

namespace dev {

/// Tells which words of a text in kana are only guesses. Two readers have found them, the language
/// model and MeCab: a word is sure if it is far likelier than any other that these letters could
/// belong to.
class Certainty {
public:
    /// No word goes on behind the `breaks`.
    Certainty(const QString &text, const UsualText &usual, const QList<qsizetype> &breaks);
    /// `before` is the word in front of it, if there is one.
    bool isSure(const Morpheme &word, const Morpheme *before) const;

private:
    struct Place;
    double marginOf(const Place &place) const;
    int costOf(const Reading &other) const;

    const QString &text_;
    const UsualText &usual_;
    const QList<qsizetype> &breaks_;
    QMap<qsizetype, qsizetype> words_;  // of the text in kana, as MeCab splits it: begin and end
};

}  // namespace dev
