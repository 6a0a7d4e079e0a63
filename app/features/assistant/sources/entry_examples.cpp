#include "entry_examples.h"
#include "data/repositories/word_repository.h"
#include "session.h"

EntryExamples::EntryExamples(Session &session, DictionaryEvidence entry)
    : ViewModel(entry.examples.isEmpty() ? Loading : Ready), session_(session) {
    state_ = {entry, entry.examples};
}

Task<> EntryExamples::load(Run) {
    const QString id = state_.entry.dictionaryEntryId;
    auto found = co_await session_.the<WordRepository>().examples(id);
    found.examples.removeIf(
        [&](const WordExampleResponse &example) { return example.dictionaryEntryId != id; });
    publish({state_.entry, found.examples});
}
