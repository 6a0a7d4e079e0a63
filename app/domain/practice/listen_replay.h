#pragma once
#include "data/api/words_api.h"
#include "domain/quiz/example_quiz_card.h"

/// A word to be read aloud, and a sentence with it.
struct ListenCard {
    VALUE(ListenCard)
    QML_ANONYMOUS
    FIELD(WordResponse, word);
    OPTIONAL(ExampleSentence, example);
};

/// Cards to be read in this order. Two replays are the same only when one was made of the other: each is heard on its own.
using ListenReplay = std::shared_ptr<const QList<ListenCard>>;
