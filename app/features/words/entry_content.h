#pragma once
#include "core/view_model.h"
#include "data/repositories/word_repository.h"

struct Ui;

struct EntryContentState {
    VALUE(EntryContentState)
    QML_VALUE_TYPE(entryContentState)
    // all entries that are written alike: that of the word, and others
    FIELD(QList<DictionaryEntrySiblingResponse>, siblings);
    FIELD(int, selected) = -1;  // the one that the learner looks at
    // the one whose examples and idioms are here
    FIELD(int, loaded) = -1;
    FIELD(QList<WordExampleResponse>, examples);
    FIELD(QList<IdiomResponse>, idioms);
};

/// What the dictionary knows of a word: examples, idioms, and the words that are written alike.
class EntryContent : public ViewModel {
    VIEW_MODEL(EntryContentState)
public:
    EntryContent(WordRepository &words, const Ui &ui) : words_(words), ui_(ui) {}
    void show(const QString &entryId);
    Q_INVOKABLE void select(int sibling);
    /// Asks the learner, and then the server, for examples that are missing.
    Q_INVOKABLE void requestExamples() {
        if (!busy()) request(state_.selected).start();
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
