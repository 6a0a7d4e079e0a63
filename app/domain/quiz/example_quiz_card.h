#pragma once
#include "data/repositories/examples.h"
#include <QRandomGenerator>

/// A sentence with a gap, and three words of which one belongs there.
struct ExampleQuizCard {
    VALUE(ExampleQuizCard)
    QML_VALUE_TYPE(exampleQuizCard)
    FIELD(ExampleChoice, answer);
    FIELD(ExampleSentence, example);
    FIELD(QList<ExampleChoice>, distractors);
    FIELD(QList<ExampleChoice>, choices);  // in the order shown
    FIELD(QString, maskTarget);
};

/// What stands for a term in a sentence: the term, or what is left of it without its inflected
/// ending (食べ for 食べる in 食べた). Empty when there is neither.
QString findMaskTarget(const QString &sentence, QString term);

/// Makes a card from one of the word's sentences and two words of the pool that are no answer too.
/// Not every word allows it.
std::optional<ExampleQuizCard> buildExampleCard(const ExampleChoice &answer,
    const QList<ExampleSentence> &examples, const QList<ExampleChoice> &pool,
    QRandomGenerator &random);
