#pragma once
#include "data/api/study_cards.h"
#include "domain/quiz/example_quiz_card.h"

/// A word to be read aloud, and a sentence with it.
struct ListenCard {
    VALUE(ListenCard)
    QML_VALUE_TYPE(listenCard)
    FIELD(WordResponse, word);
    OPTIONAL(ExampleSentence, example);
};

/// The cards of a quiz, to be heard again in this order.
struct ListenReplay {
    VALUE(ListenReplay)
    QML_VALUE_TYPE(listenReplay)
    Q_PROPERTY(int length READ length FINAL)
    QList<ListenCard> cards;
    int length() const { return int(cards.size()); }
};

/// What was asked in the quiz of a past day. Only those cards have a sentence that asked for it.
ListenReplay buildHistoryListenReplay(const QList<QuizHistoryCardResponse> &cards);
