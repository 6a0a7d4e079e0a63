#pragma once
#include "core/list_view_model.h"
#include "data/repositories/word_repository.h"

class QueltaApiClient;
class Session;
class WordbookRepository;
struct Ui;

struct WordbookAddWordsState {
    VALUE(WordbookAddWordsState)
    QML_VALUE_TYPE(wordbookAddWordsState)
    FIELD(QString, query);
    FIELD(QStringList, selected);  // including words that the search hides
};

/// Adds several words to a wordbook, selected from those that it doesn't contain yet.
class WordbookAddWords : public PAGED_LIST(WordResponse) {
    VIEW_MODEL(WordbookAddWordsState)
    Q_PROPERTY(QString wordbookId MEMBER id_ CONSTANT FINAL)
public:
    WordbookAddWords(Session &session, const QString &id);
    Q_INVOKABLE void search(const QString &text);
    Q_INVOKABLE void toggle(const QString &wordId);
    Q_INVOKABLE void submit() {
        if (!busy() && !state_.selected.isEmpty()) add(state_.selected).detach();
    }

private:
    Task<> add(QStringList wordIds);
    Task<> noticeRemoval();
    bool needsAll() const override;
    Task<Page> fetch(int offset, int wanted) override;
    Task<> findInside(QList<WordResponse> words, Run);
    QList<WordResponse> visible(const QList<WordResponse> &loaded) const override;

    const QString id_;
    QueltaApiClient &api_;
    WordRepository &words_;
    WordbookRepository &wordbooks_;
    const Ui &ui_;
    /// The words that the wordbook contains, as far as they had to be loaded.
    struct Inside {
        QSet<QString> ids = {};
        int loaded = 0;
        Moment until = Moment::max();  // when the oldest of them was created
    };
    Inside inside_;
    QStringList unanswered_;  // words of the last attempt, if the server hasn't answered it
};
