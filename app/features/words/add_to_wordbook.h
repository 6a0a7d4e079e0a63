#pragma once
#include "core/view_model.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"

struct Ui;

struct AddToWordbookState {
    VALUE(AddToWordbookState)
    QML_VALUE_TYPE(addToWordbookState)
    FIELD(QList<WordbookResponse>, ownedWordbooks);
    FIELD(QStringList, memberOf);    // IDs of the wordbooks that contain the word
    FIELD(QStringList, pendingIds);  // IDs with running requests
};

/// Adds a word to wordbooks or removes it. The checkmarks change after the server's response.
class AddToWordbook : public ViewModel {
    VIEW_MODEL(AddToWordbookState)
public:
    AddToWordbook(
        WordRepository &words, WordbookRepository &wordbooks, const Ui &ui, QString wordId);
    Q_INVOKABLE void toggle(const QString &wordbookId) {
        if (!state_.pendingIds.contains(wordbookId))
            move(wordbookId, state_.memberOf.contains(wordbookId)).detach();
    }

private:
    Task<> load(Run) override;
    Task<> move(QString wordbookId, bool out);

    WordRepository &words_;
    WordbookRepository &wordbooks_;
    const Ui &ui_;
    QString wordId_;
};
