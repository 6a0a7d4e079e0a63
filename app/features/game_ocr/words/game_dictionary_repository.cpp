#include "game_dictionary_repository.h"
#include "data/api/account_api.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/scan/entry_texts.h"
#include "game_terms.h"
#include "game_text_search.h"
#include "session.h"
#include <QRegularExpression>

GameDictionaryRepository::GameDictionaryRepository(Session &session)
    : session_(session),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()) {}

/// Verifies the account and its consent on the server.
Task<> GameDictionaryRepository::checkAccount() {
    const AuthUserResponse user = co_await session_.api.authController().me();
    if (user.id != session_.userId) throw GameDictionaryFailure("accountChanged");
    if (user.consentRequired) throw GameDictionaryFailure("consent");
}

Task<QList<WordbookResponse>> GameDictionaryRepository::ownedBooks() {
    const Task<> checked = checkAccount();
    const Task<WordbookListResponse> owned = wordbooks_.owned();
    co_await checked;
    QList<WordbookResponse> books = (co_await owned).wordbooks;
    books.removeIf([this](const WordbookResponse &book) {
        return book.system || book.userId != session_.userId;
    });
    co_return books;
}

Task<> GameDictionaryRepository::checkBook(QString bookId) {
    const QList<WordbookResponse> books = co_await ownedBooks();
    if (std::ranges::find(books, bookId, &WordbookResponse::id) == books.end())
        throw GameDictionaryFailure("invalidBook");
}

/// Completes all checks before writing anything. Independent requests run in parallel, since the
/// learner is playing.
Task<WordResponse> GameDictionaryRepository::save(DictionaryResult entry, QString bookId) {
    if (!isUsable(entry) || gameEntryMeaning(entry, session_.api.language()).isEmpty() ||
        !(bookId.isEmpty() || isUuid(bookId)))
        throw GameDictionaryFailure("invalidSelection");
    const Task<> checked = bookId.isEmpty() ? checkAccount() : checkBook(bookId);
    const auto search = existing(entry);
    co_await checked;
    std::optional<WordResponse> word = co_await search;
    if (!word) {
        std::erase_if(making_, [](const auto &made) { return made.second.settled(); });
        if (!making_.contains(*entry.id)) making_.emplace(*entry.id, make(entry));
        word = co_await making_.at(*entry.id);
    }
    if (!bookId.isEmpty()) co_await file(word->id, bookId);
    co_return *word;
}

Task<> GameDictionaryRepository::file(QString wordId, QString bookId) {
    try {
        const WordbookItemResponse item = co_await wordbooks_.addWord(bookId, wordId);
        if (item.wordId != wordId || item.wordbookId != bookId)
            throw GameDictionaryFailure("invalidResponse");
    } catch (const HttpFailure &failure) {
        // the wordbook was just deleted
        if (failure.status() == 404) throw GameDictionaryFailure("invalidBook");
        throw;
    }
}

Task<WordResponse> GameDictionaryRepository::make(DictionaryResult entry) {
    static const QRegularExpression level("[1-5]");
    const auto digit = level.match(entry.jlpt.value(0));
    const DictionarySense sense = entry.senses.value(0);
    QStringList tags = entry.tags.value_or(QStringList());
    tags.removeDuplicates();
    try {
        const WordResponse word = co_await words_.create({.dictionaryEntryId = *entry.id,
            .jlptLevel = digit.hasMatch() ? std::optional(digit.captured().toInt()) : std::nullopt,
            .meaning = gameEntryMeaning(entry, session_.api.language()),
            .partOfSpeech = sense.partsOfSpeech.isEmpty()
                ? std::nullopt
                : std::optional(sense.partsOfSpeech.first()),
            .reading = entry.japanese[0].reading,
            .tags = tags,
            .term = entryTerm(entry)});
        if (word.userId != session_.userId || word.dictionaryEntryId != entry.id)
            throw GameDictionaryFailure("invalidResponse");
        co_return word;
    } catch (const HttpFailure &failure) {
        if (failure.status() != 409) throw;
    }
    // added by another device meanwhile
    if (const auto word = co_await existing(entry)) co_return *word;
    throw std::runtime_error("The word exists but can't be found");
}

Task<std::optional<WordResponse>> GameDictionaryRepository::existing(DictionaryResult entry) {
    for (const WordResponse &word : (co_await words_.search(entryTerm(entry))).words)
        if (word.dictionaryEntryId == entry.id && word.userId == session_.userId) co_return word;
    co_return std::nullopt;
}
