#pragma once
#include "data/repositories/examples.h"
#include <QRandomGenerator>

/// A cloze card: a sentence with a gap and three choices.
struct ExampleQuizCard {
    VALUE(ExampleQuizCard)
    QML_VALUE_TYPE(exampleQuizCard)
    FIELD(ExampleChoice, answer);
    FIELD(ExampleSentence, example);
    FIELD(QList<ExampleChoice>, distractors);
    FIELD(QList<ExampleChoice>, choices);  // in display order
    FIELD(QString, maskTarget);
};

/// The part of the sentence to replace by the gap: the term, or its stem if it is inflected (食べ
/// for 食べる in 食べた). Empty if there is neither.
QString findMaskTarget(const QString &sentence, QString term);

/// Builds a cloze card with two wrong choices from the pool. Fails if there is no suitable sentence
/// or choice.
std::optional<ExampleQuizCard> buildExampleCard(const ExampleChoice &answer,
    const QList<ExampleSentence> &examples, const QList<ExampleChoice> &pool,
    QRandomGenerator &random);
