#pragma once
#include "core/task.h"

class Session;
class WordAddQueue;
class WordbookRepository;
struct DictionaryResult;
struct WordResponse;
struct WordbookResponse;

/// Saves words from a game.
class GameDictionaryRepository : public QObject {
public:
    explicit GameDictionaryRepository(Session &session);
    /// Wordbooks that can be edited.
    Task<QList<WordbookResponse>> ownedBooks();
    /// Adds the entry to the learner's words, and to a wordbook if `bookId` is given. If the
    /// learner has a word with the same term, uses that, even if it is another entry.
    Task<WordResponse> save(DictionaryResult entry, QString bookId);

private:
    Task<> checkAccount();
    Task<> checkBook(QString bookId);
    Session &session_;
    WordAddQueue &queue_;
    WordbookRepository &wordbooks_;
};
