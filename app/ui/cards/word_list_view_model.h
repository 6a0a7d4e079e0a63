#pragma once
#include "core/list_view_model.h"
#include "data/api/word.h"
#include "data/repositories/word_repository.h"

/// What a list of words shows.
struct WordListOptions {
    VALUE(WordListOptions)
    QML_VALUE_TYPE(wordListOptions)
    FIELD(int, scope) = WordListScope::Active;
    FIELD(int, sort) = WordSort::Newest;
    FIELD(QString, query);  // finds words of both scopes
    FIELD(bool, showReading) = false;
    FIELD(bool, showMeaning) = false;
};

/// A list of words with a `WordListToolbar`.
class WordListViewModel : public PAGED_LIST(WordResponse) {
    QML_CREATED_IN_CPP
    Q_PROPERTY(WordListOptions options READ options NOTIFY changed FINAL)
public:
    const WordListOptions &options() const { return options_; }
    Q_INVOKABLE void search(const QString &text) {
        choose([&](auto &next) { next.query = text.trimmed(); });
    }
    Q_INVOKABLE void setSort(int sort) {
        choose([&](auto &next) { next.sort = sort; });
    }
    Q_INVOKABLE void toggleReading() {
        options_.showReading = !options_.showReading;
        emit changed();
    }
    Q_INVOKABLE void toggleMeaning() {
        options_.showMeaning = !options_.showMeaning;
        emit changed();
    }

protected:
    /// Changes which words are shown, or their order.
    virtual void choose(const std::function<void(WordListOptions &next)> &edit) = 0;

    WordListOptions options_;
};
