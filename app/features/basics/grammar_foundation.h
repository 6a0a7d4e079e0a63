/*
 * Provides the conjugation tables as the default values of a state, so that the model has nothing
 * to load and is ready as soon as it is constructed.
 */
#pragma once
#include "core/view_model.h"
#include "domain/basics/grammar_tables.h"

struct GrammarFoundationState {
    VALUE(GrammarFoundationState)
    QML_VALUE_TYPE(grammarFoundationState)
    FIELD(QList<VerbConjugationRow>, godan) = godanConjugationTable();
    FIELD(QList<VerbConjugationRow>, ichidan) = ichidanConjugationTable();
    FIELD(QList<VerbConjugationRow>, irregular) = irregularConjugationTable();
    FIELD(QList<AdjectiveParadigm>, adjectives) = adjectiveParadigms();
};

/// Conjugation tables for verbs and adjectives.
class GrammarFoundation : public ViewModel {
    VIEW_MODEL(GrammarFoundationState)
public:
    GrammarFoundation() : ViewModel(Ready) {}
};
