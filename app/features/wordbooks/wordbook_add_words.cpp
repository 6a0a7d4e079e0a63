#include "wordbook_add_words.h"
#include "core/router.h"
#include "data/api/word.h"
#include "data/repositories/scoped_word_pool.h"
#include "domain/words/word_search.h"
#include "session.h"
#include "ui.h"
#include "wordbooks_texts.h"

WordbookAddWords::WordbookAddWords(Session &session, const QString &id)
    : id_(id),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()),
      ui_(session.ui) {
    follow(words_);
    connect(&words_, &WordRepository::removed, this, [this](const QString &id) {
        if (state_.selected.contains(id)) toggle(id);
    });
    connect(this, &ViewModel::changed, this, [this] {
        if (needsAll()) fetchMore();
    });
}

/// The more of the words are in the wordbook already, the more are loaded at once.
Task<WordbookAddWords::Page> WordbookAddWords::fetch(int offset, int wanted) {
    const int hidden = int(loaded().size()) - rows()->rowCount();
    const int limit = needsAll() && total_ > offset ? total_ - offset : std::max(wanted, hidden);
    const auto words = words_.list(WordListScope::Active, WordSort::Newest, limit, offset);
    if (offset == 0) {
        QSet<QString> inside;
        for (const auto &word : co_await loadScopedWordPool(*this, {id_}, words_, wordbooks_))
            inside += word.id;
        inside_ = inside;
    }
    const WordListResponse page = co_await words;
    co_return {page.words, page.totalCount};
}

QList<WordResponse> WordbookAddWords::visible(const QList<WordResponse> &loaded) const {
    QList<WordResponse> active = loaded;
    active.removeIf(
        [this](const auto &word) { return word.mastered || inside_.contains(word.id); });
    return WordSearch(state_.query).matching(active);
}

void WordbookAddWords::search(const QString &text) {
    change([&](auto &next) { next.query = text.trimmed(); });
    rearrange();
}

void WordbookAddWords::toggle(const QString &wordId) {
    change([&](auto &next) {
        if (!next.selected.removeAll(wordId)) next.selected += wordId;
    });
}

Task<> WordbookAddWords::add(QStringList wordIds) {
    const auto answer = wordbooks_.addWords(id_, wordIds);
    const auto failure = co_await failureOf(answer);
    if (!failure && !(co_await answer).added) {
        // their owner no longer shares them, or another device has added them
        ui_.warn(WordbooksTexts(ui_.texts).addWordsFailed());
        change([](auto &next) { next.selected.clear(); });
        co_return refresh();
    }
    if (!failure) {
        ui_.say(WordbooksTexts(ui_.texts).addNWords((co_await answer).added));
        co_return ui_.router.close(this);
    }
    ui_.warn(WordbooksTexts(ui_.texts).addWordsFailed());
    if (!answered(failure, 404)) co_return;
    try {
        co_await wordbooks_.get(id_);  // signals the removal if the wordbook doesn't exist any more
    } catch (const std::exception &) {}
}
