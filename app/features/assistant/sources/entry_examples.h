#pragma once
#include "core/view_model.h"
#include "features/ai/chat/dictionary_evidence.h"

class Session;

struct EntryExamplesState {
    VALUE(EntryExamplesState)
    QML_VALUE_TYPE(entryExamplesState)
    FIELD(DictionaryEvidence, entry);
    FIELD(QList<WordExampleResponse>, examples);
};

/// A dictionary entry cited by a reply. Loads examples and meaning if the reply doesn't contain
/// them.
class EntryExamples : public ViewModel {
    VIEW_MODEL(EntryExamplesState)
public:
    EntryExamples(Session &session, DictionaryEvidence entry);

private:
    Task<> load(Run run) override;
    Task<> findMeaning();
    Session &session_;
};
