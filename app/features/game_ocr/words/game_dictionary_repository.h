#pragma once
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"

class Session;

/// Keeps words that the learner met in a game.
class GameDictionaryRepository : public QObject {
public:
    explicit GameDictionaryRepository(Session &session);
    /// The wordbooks that words can be added to.
    Task<QList<WordbookResponse>> ownedBooks();
    /// Makes the entry a word of the learner's, unless it is one already, and puts it into a
    /// wordbook if one is named.
    Task<WordResponse> save(DictionaryResult entry, QString bookId);

private:
    Task<> checkAccount();
    Task<> checkBook(QString bookId);
    Task<WordResponse> make(DictionaryResult entry);
    Task<> file(QString wordId, QString bookId);
    Task<std::optional<WordResponse>> existing(DictionaryResult entry);
    Session &session_;
    WordRepository &words_;
    WordbookRepository &wordbooks_;
    std::map<QString, Task<WordResponse>> making_;  // by entry, so that none is made twice
};
