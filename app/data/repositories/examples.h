#pragma once
#include "core/value.h"

/// An example sentence.
struct ExampleSentence {
    VALUE(ExampleSentence)
    QML_VALUE_TYPE(exampleSentence)
    FIELD(QString, id);
    FIELD(QString, sentence);
    OPTIONAL(QString, reading);
    OPTIONAL(QString, meaning);
};

/// A choice of a cloze card.
struct ExampleChoice {
    VALUE(ExampleChoice)
    QML_VALUE_TYPE(exampleChoice)
    FIELD(QString, id);
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    OPTIONAL(QString, semanticCategory);
    OPTIONAL(int, jlptLevel);
};
