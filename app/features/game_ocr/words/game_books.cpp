/*
 * Fetches the learner's own wordbooks, remembers the chosen one and signals changes of status and
 * choice.
 */
#include "game_books.h"
#include "data/api/wordbooks_api.h"
#include "game_terms.h"

void GameBooks::load() {
    if (status_ != "loading") fetch().detach();
}

Task<> GameBooks::fetch() {
    setStatus("loading");
    try {
        QList<GameVocabularyBook> books;
        for (const WordbookResponse &book : co_await dictionary_.ownedBooks())
            books += {.id = book.id, .name = cut(book.name, 200)};
        all_ = books.mid(0, 200);
        // all_ is replaced first because has() searches it. A choice that is gone falls back to
        // the only book, or to none if there are several.
        if (!has(chosen_)) chosen_ = books.size() == 1 ? books[0].id : QString();
        setStatus(books.isEmpty() ? "empty" : "ready");
    } catch (const std::exception &) { setStatus("error"); }
}

void GameBooks::setStatus(const char *status) {
    status_ = status;
    emit changed();
}

bool GameBooks::has(const QString &id) const {
    return std::ranges::find(all_, id, &GameVocabularyBook::id) != all_.end();
}

void GameBooks::choose(const QString &id) {
    if (!has(id)) return;
    chosen_ = id;
    emit changed();
}
