#pragma once
#include "core/list_view_model.h"
#include "data/api/word.h"
#include "data/repositories/word_repository.h"
#include "features/survey/surveys.h"

class QueltaApiClient;
class Session;
struct Ui;

struct WordsListState {
    VALUE(WordsListState)
    QML_VALUE_TYPE(wordsListState)
    FIELD(int, scope) = WordListScope::Active;
    FIELD(int, sort) = WordSort::Newest;
    FIELD(QString, query);  // finds words of both scopes
    FIELD(bool, showReading) = false;
    FIELD(bool, showMeaning) = false;
    OPTIONAL(int, activeCount);
    OPTIONAL(int, masteredCount);
};

/// The learner's words.
class WordsList : public PAGED_LIST(WordResponse) {
    VIEW_MODEL(WordsListState)
    Q_PROPERTY(Surveys *surveys READ surveys CONSTANT FINAL)
public:
    explicit WordsList(Session &session);
    Surveys *surveys() const { return &surveys_; }
    /// Called when the list becomes visible: looks for words that were added or
    /// changed elsewhere.
    Q_INVOKABLE void pageShown() {
        if (status() == Ready && !isBeingReplaced() && state_.query.isEmpty())
            catchUp(comparisons_.start()).detach();
    }
    Q_INVOKABLE void search(const QString &text) {
        choose([&](auto &next) { next.query = text.trimmed(); });
    }
    Q_INVOKABLE void setScope(int scope) {
        choose([&](auto &next) {
            next.scope = scope;
            next.query.clear();
        });
    }
    Q_INVOKABLE void setSort(int sort) {
        choose([&](auto &next) { next.sort = sort; });
    }
    Q_INVOKABLE void toggleReading() {
        change([](auto &next) { next.showReading = !next.showReading; });
    }
    Q_INVOKABLE void toggleMeaning() {
        change([](auto &next) { next.showMeaning = !next.showMeaning; });
    }
    /// Loads the number of words in each scope.
    Q_INVOKABLE void count() { countBoth(counts_.start()).detach(); }
    Q_INVOKABLE void setMastered(const QString &id, bool mastered);
    /// Asks how to add words, and opens the page for that.
    Q_INVOKABLE void add();

private:
    void choose(auto edit) {
        reload();
        change(edit);
    }
    Task<> replaceDeleted(QString term);
    void showAdded();
    void showNew();
    Task<> catchUp(Run);
    void take(const QString &id, const WordResponse &word);
    bool needsAll() const override;
    Task<Page> fetch(int offset, int wanted) override;
    Task<WordListResponse> ask(int limit, int offset);
    QList<WordResponse> visible(const QList<WordResponse> &loaded) const override;
    Task<> countBoth(Run);
    Task<> mark(WordResponse word, bool mastered);

    WordRepository &words_;
    QueltaApiClient &api_;
    Surveys &surveys_;
    const Ui &ui_;
    LatestOnly counts_, comparisons_;
    // IDs of words that are being moved to the other scope
    QSet<QString> leaving_;
};
