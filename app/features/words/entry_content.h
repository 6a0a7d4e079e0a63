#pragma once
#include "core/view_model.h"
#include "data/api/dictionary_api.h"
#include "data/api/examples_api.h"
#include "data/api/reference_api.h"
#include "data/repositories/word_repository.h"

struct Ui;

struct EntryContentState {
    VALUE(EntryContentState)
    QML_VALUE_TYPE(entryContentState)
    // all entries with the same spelling, including that of the word
    FIELD(QList<DictionaryEntrySiblingResponse>, siblings);
    FIELD(int, selected) = -1;  // index of the displayed entry
    // index of the entry to which examples and idioms belong
    FIELD(int, loaded) = -1;
    FIELD(QList<WordExampleResponse>, examples);
    FIELD(QList<IdiomResponse>, idioms);
};

/// Dictionary content of a word: examples, idioms, and entries with the same spelling.
class EntryContent : public ViewModel {
    VIEW_MODEL(EntryContentState)
public:
    EntryContent(WordRepository &words, const Ui &ui) : words_(words), ui_(ui) {}
    void show(const QString &entryId);
    Q_INVOKABLE void select(int sibling);
    /// Requests missing examples from the server, after confirmation.
    Q_INVOKABLE void requestExamples() {
        if (!busy()) request(state_.selected).detach();
    }

private:
    Task<> load(Run) override;
    Task<QList<DictionaryEntrySiblingResponse>> siblingsOf(QString entryId);
    Task<> turnTo(Run, int sibling);
    Task<> request(int sibling);

    WordRepository &words_;
    const Ui &ui_;
    QString entryId_;
};
