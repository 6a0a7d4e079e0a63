#include "wordbooks_list.h"
#include "data/repositories/word_repository.h"
#include "domain/words/wordbook_search.h"
#include "session.h"

WordbooksList::WordbooksList(Session &session)
    : wordbooks_(session.service<WordbookRepository>()), userId_(session.userId) {
    follow(wordbooks_);
    connect(&wordbooks_, &WordbookRepository::added, this, [this](const WordbookResponse &made) {
        change([](auto &next) { next = {.sort = next.sort}; });  // makes the new wordbook visible
        edit(loaded() + QList{made}, total() + 1);
        emit rearranged();  // Tab enters at the top again, where it is
    });
    refreshAfter(wordbooks_, &WordbookRepository::nameTaken, &WordbookRepository::wordsChanged,
        &WordbookRepository::wordPoolChanged);
    refreshAfter(session.service<WordRepository>(), &WordRepository::removed);
}

/// Loads both kinds in parallel, without paging.
Task<WordbooksList::Page> WordbooksList::fetch(int, int) {
    const auto subscribed = wordbooks_.subscribed();
    const QList<WordbookResponse> owned = (co_await wordbooks_.owned()).wordbooks;
    const QList<WordbookResponse> all = owned + (co_await subscribed).wordbooks;
    co_return {all, int(all.size())};
}

QList<WordbookResponse> WordbooksList::visible(const QList<WordbookResponse> &loaded) const {
    QList<WordbookResponse> shown;
    for (const auto &wordbook : loaded)
        if ((wordbook.userId == userId_) == (state_.segment == WordbookSegment::Owned) &&
            isFound(wordbook, state_.query))
            shown += wordbook;
    sortWordbooks(shown, state_.sort);
    return shown;
}
