#pragma once
#include "core/json/wire_names.h"
#include <QList>
#include <QMap>
#include <QRandomGenerator>

/// Word: self-rated. Example: cloze. Writing: handwriting.
enum class QuizCardKind { Word, Example, Writing };
WIRE_NAMES(QuizCardKind, "word", "example", "writing")

/// Percentages. The rest are word cards.
struct CardShares {
    int example = 0, writing = 0;
};

/// A kind for each card, in random order.
QList<QuizCardKind> allocateCardKinds(int count, CardShares shares, QRandomGenerator &random);

/// Expected number of cards of each kind. Deterministic.
QMap<QuizCardKind, int> previewCardMix(int count, CardShares shares);
