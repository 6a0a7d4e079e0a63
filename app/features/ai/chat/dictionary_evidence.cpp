#include "dictionary_evidence.h"

DictionaryEvidence DictionaryEvidence::merge(const DictionaryEvidence &other) const {
    DictionaryEvidence both = !fromSavedWord && other.fromSavedWord ? *this : other;
    both.dictionaryEntryId = dictionaryEntryId;
    both.meaning = other.meaning ? other.meaning : meaning;
    both.examples = examples;
    for (const WordExampleResponse &example : other.examples) {
        const auto same = std::ranges::find(both.examples, example.id, &WordExampleResponse::id);
        if (same == both.examples.end()) both.examples += example;
        else *same = example;
    }
    both.examples = both.examples.first(std::min<qsizetype>(both.examples.size(), 2));
    return both;
}
