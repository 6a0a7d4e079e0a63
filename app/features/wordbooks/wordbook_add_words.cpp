#include "wordbook_add_words.h"
#include "core/router.h"
#include "data/api/word.h"
#include "data/repositories/scoped_word_pool.h"
#include "domain/words/find_words.h"
#include "scan_texts.h"
#include "session.h"
#include "ui.h"
#include "wordbooks_texts.h"

WordbookAddWords::WordbookAddWords(Session &session, const QString &id)
    : id_(id),
      api_(session.api),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()),
      ui_(session.ui) {
    follow(words_);
    connect(&words_, &WordRepository::removed, this, [this](const QString &id) {
        if (state_.selected.contains(id)) toggle(id);
    });
}

Task<WordbookAddWords::Page> WordbookAddWords::fetch(int offset, int wanted) {
    if (!inside_ || (offset == 0 && !isBeingReplaced())) {
        QSet<QString> inside;
        for (const auto &word : co_await loadScopedWordPool(*this, {id_}, words_, wordbooks_))
            inside += word.id;
        inside_ = inside;
    }
    if (isSearchedByServer(state_.query)) {
        const auto found = co_await findWords(words_, api_, state_.query);
        co_return {found, int(found.size())};
    }
    const WordListResponse page =
        co_await words_.list(WordListScope::Active, WordSort::Newest, wanted, offset);
    co_return {page.words, page.totalCount};
}

bool WordbookAddWords::needsAll() const {
    return !state_.query.isEmpty() && !isSearchedByServer(state_.query);
}

QList<WordResponse> WordbookAddWords::visible(const QList<WordResponse> &loaded) const {
    QList<WordResponse> active = loaded;
    active.removeIf(
        [this](const auto &word) { return word.mastered || inside_->contains(word.id); });
    return needsAll() ? WordSearch(state_.query).matching(active) : active;
}

void WordbookAddWords::search(const QString &text) {
    reload();
    change([&](auto &next) { next.query = text.trimmed(); });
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
        ui_.say(ScanTexts(ui_.texts).wordsAdded((co_await answer).added));
        co_return ui_.router.close(this);
    }
    ui_.warn(failure, WordbooksTexts(ui_.texts).addWordsFailed());
    if (!answered(failure, 404)) co_return;
    try {
        co_await wordbooks_.get(id_);  // signals the removal if the wordbook doesn't exist any more
    } catch (const std::exception &) {}
}
