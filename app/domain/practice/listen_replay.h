#pragma once
#include "data/api/study_cards.h"
#include "domain/quiz/example_quiz_card.h"

/// A word and an example sentence to be read aloud.
struct ListenCard {
    VALUE(ListenCard)
    QML_VALUE_TYPE(listenCard)
    FIELD(WordResponse, word);
    OPTIONAL(ExampleSentence, example);
};

/// The cards of a quiz for listening, in their original order.
struct ListenReplay {
    VALUE(ListenReplay)
    QML_VALUE_TYPE(listenReplay)
    Q_PROPERTY(int length READ length FINAL)
    QList<ListenCard> cards;
    int length() const { return int(cards.size()); }
};

/// Only cloze cards have an example sentence.
ListenReplay buildHistoryListenReplay(const QList<QuizHistoryCardResponse> &cards);
