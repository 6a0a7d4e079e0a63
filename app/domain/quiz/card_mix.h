#pragma once
#include <QList>
#include <QMap>
#include <QRandomGenerator>

/// How a word is asked: rated by the learner, found in a sentence with a gap, or written by hand.
enum class QuizCardKind { Word, Example, Writing };

/// The shares of the cards that are no word cards, in percent.
struct CardShares {
    int example = 0, writing = 0;
};

/// A kind for each of `count` cards, in random order.
QList<QuizCardKind> allocateCardKinds(int count, CardShares shares, QRandomGenerator &random);

/// How many cards of each kind there will be. The same settings always show the same numbers.
QMap<QuizCardKind, int> previewCardMix(int count, CardShares shares);
