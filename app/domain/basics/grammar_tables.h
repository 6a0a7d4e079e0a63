#pragma once
#include "core/value.h"

/// A verb in the forms that a beginner meets first.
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

/// A verb for each godan ending. The endings of て and た are those by which scanned words are
/// found.
QList<VerbConjugationRow> godanConjugationTable();
QList<VerbConjugationRow> ichidanConjugationTable();
QList<VerbConjugationRow> irregularConjugationTable();
/// An い and a な adjective.
QList<AdjectiveParadigm> adjectiveParadigms();
