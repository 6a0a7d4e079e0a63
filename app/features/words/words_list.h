#pragma once
#include "features/survey/surveys.h"
#include "ui/cards/word_list_view_model.h"

class QueltaApiClient;
class Session;
class WordAddQueue;
struct Ui;

struct WordsListState {
    VALUE(WordsListState)
    QML_VALUE_TYPE(wordsListState)
    OPTIONAL(int, activeCount);
    OPTIONAL(int, masteredCount);
};

/// The learner's words.
class WordsList : public WordListViewModel {
    VIEW_MODEL(WordsListState)
    Q_PROPERTY(Surveys *surveys READ surveys CONSTANT FINAL)
public:
    explicit WordsList(Session &session);
    Surveys *surveys() const { return &surveys_; }
    /// Called when the list becomes visible: looks for words that were added or
    /// changed elsewhere.
    Q_INVOKABLE void pageShown() {
        if (status() == Ready && !isBeingReplaced() && options_.query.isEmpty())
            catchUp(comparisons_.start()).detach();
    }
    Q_INVOKABLE void setScope(int scope) {
        choose([&](auto &next) {
            next.scope = scope;
            next.query.clear();
        });
    }
    /// Loads the number of words in each scope.
    Q_INVOKABLE void count() { countBoth(counts_.start()).detach(); }
    Q_INVOKABLE void setMastered(const QString &id, bool mastered);
    /// Asks how to add words, and opens the page for that.
    Q_INVOKABLE void add();

private:
    void choose(const std::function<void(WordListOptions &next)> &edit) override;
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
    WordAddQueue &adding_;
    bool chosenWhileAdding_ = false;  // the current search or scope
    const Ui &ui_;
    LatestOnly counts_, comparisons_;
    // IDs of words that are being moved to the other scope
    QSet<QString> leaving_;
};
