#pragma once
#include "data/api/examples_api.h"

/// What the dictionary, or a saved word, says about a word of a reply.
struct DictionaryEvidence {
    VALUE(DictionaryEvidence)
    QML_VALUE_TYPE(dictionaryEvidence)
    FIELD(QString, dictionaryEntryId);
    FIELD(QString, term);
    FIELD(QString, reading);  // empty when unknown
    OPTIONAL(QString, meaning);
    FIELD(bool, fromSavedWord) = false;
    FIELD(QList<WordExampleResponse>, examples);

    /// Both as one. The dictionary knows better than a saved word, and what came later better than
    /// what came before.
    DictionaryEvidence merge(const DictionaryEvidence &other) const;
};
