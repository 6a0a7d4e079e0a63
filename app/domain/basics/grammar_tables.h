#pragma once
#include "core/value.h"

/// Basic forms of a verb.
struct VerbConjugationRow {
    VALUE(VerbConjugationRow)
    QML_VALUE_TYPE(verbConjugationRow)
    FIELD(QString, dictionary);
    FIELD(QString, masu);
    FIELD(QString, te);
    FIELD(QString, ta);
};

struct AdjectiveParadigm {
    VALUE(AdjectiveParadigm)
    QML_VALUE_TYPE(adjectiveParadigm)
    FIELD(QString, word);
    FIELD(QString, present);
    FIELD(QString, negative);
    FIELD(QString, past);
    FIELD(QString, pastNegative);
    FIELD(QString, nounMod);
};

/// One verb for each godan ending. Uses the same て and た endings as the word lookup.
QList<VerbConjugationRow> godanConjugationTable();
QList<VerbConjugationRow> ichidanConjugationTable();
QList<VerbConjugationRow> irregularConjugationTable();
/// One い adjective and one な adjective.
QList<AdjectiveParadigm> adjectiveParadigms();
