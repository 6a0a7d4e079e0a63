#pragma once
#include "data/api/examples_api.h"

/// Information from the dictionary or a saved word about a word in a reply.
struct DictionaryEvidence {
    VALUE(DictionaryEvidence)
    QML_VALUE_TYPE(dictionaryEvidence)
    FIELD(QString, dictionaryEntryId);
    FIELD(QString, term);
    FIELD(QString, reading);  // empty if unknown
    OPTIONAL(QString, meaning);
    FIELD(bool, fromSavedWord) = false;
    FIELD(QList<WordExampleResponse>, examples);

    /// Combines both. Dictionary entries take precedence over saved words, and later ones over
    /// earlier ones.
    DictionaryEvidence merge(const DictionaryEvidence &other) const;
};
