/*
 * Supplies the sheet for a cited dictionary entry: examples that came with it are there at once,
 * others are loaded by its id, and a missing meaning is looked up on the side.
 */
#include "entry_examples.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/scan/entry_texts.h"
#include "session.h"

EntryExamples::EntryExamples(Session &session, DictionaryEvidence entry)
    : ViewModel(entry.examples.isEmpty() ? Loading : Ready), session_(session) {
    state_ = {entry, entry.examples};
    if (!entry.meaning) findMeaning().detach();
}

/// Optional: the sheet also works without a meaning.
Task<> EntryExamples::findMeaning() {
    DictionaryRepository dictionary(session_.api);
    try {
        // A lookup can return several entries, so the id decides.
        for (const DictionaryResult &found : (co_await dictionary.lookup(state_.entry.term)).data)
            if (found.id == state_.entry.dictionaryEntryId)
                co_return change([&](EntryExamplesState &state) {
                    state.entry.meaning = preferredMeaning(found, session_.api.language());
                });
    } catch (const std::exception &) {}
}

Task<> EntryExamples::load(Run) {
    const QString id = state_.entry.dictionaryEntryId;
    auto found = co_await session_.service<WordRepository>().examples(id);
    found.examples.removeIf(
        [&](const WordExampleResponse &example) { return example.dictionaryEntryId != id; });
    // Reads the entry only now, after waiting, so a meaning found in the meantime is kept.
    publish({state_.entry, found.examples});
}
