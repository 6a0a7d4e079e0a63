/*
 * Lists the learner's own wordbooks and saves dictionary entries as words. Both rely on the server
 * confirming that the account is still that of the session and needs no consent. A save checks the
 * entry locally, builds the request, hands it to the queue together with the account or wordbook
 * check, and verifies the answer before returning it. Refusals are thrown as
 * GameDictionaryFailure, whose message is the code.
 */
#include "game_dictionary_repository.h"
#include "data/api/account_api.h"
#include "data/http/api_failure.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/scan/entry_texts.h"
#include "features/words/word_add_queue.h"
#include "game_dictionary_failure.h"
#include "game_terms.h"
#include "session.h"
#include <QRegularExpression>

GameDictionaryRepository::GameDictionaryRepository(Session &session)
    : session_(session),
      queue_(session.service<WordAddQueue>()),
      wordbooks_(session.service<WordbookRepository>()) {}

/// Verifies the account and its consent on the server.
Task<> GameDictionaryRepository::checkAccount() {
    const AuthUserResponse user = co_await session_.api.authController().me();
    if (user.id != session_.userId) throw GameDictionaryFailure("accountChanged");
    if (user.consentRequired) throw GameDictionaryFailure("consent");
}

Task<QList<WordbookResponse>> GameDictionaryRepository::ownedBooks() {
    // Both tasks are created before either is awaited. The check is awaited first, so its code is
    // the one reported if both fail.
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

// Dereferences the entry's id, so the caller must have checked isUsable.
static CreateWordRequest requestFor(const DictionaryResult &entry, const QString &language) {
    static const QRegularExpression level("[1-5]");
    // Takes the first digit from 1 to 5, so "n3" gives 3; without one the level is left out.
    const auto digit = level.match(entry.jlpt.value(0));
    const DictionarySense sense = entry.senses.value(0);
    QStringList tags = entry.tags.value_or(QStringList());
    tags.removeDuplicates();
    return {.dictionaryEntryId = *entry.id,
        .jlptLevel = digit.hasMatch() ? std::optional(digit.captured().toInt()) : std::nullopt,
        .meaning = gameEntryMeaning(entry, language),
        .partOfSpeech = sense.partsOfSpeech.isEmpty() ? std::nullopt
                                                      : std::optional(sense.partsOfSpeech.first()),
        .reading = entry.japanese[0].reading,
        .tags = tags,
        .term = entryTerm(entry)};
}

Task<WordResponse> GameDictionaryRepository::save(DictionaryResult entry, QString bookId) {
    if (!isUsable(entry) || gameEntryMeaning(entry, session_.api.language()).isEmpty() ||
        !(bookId.isEmpty() || isUuid(bookId)))
        throw GameDictionaryFailure("invalidSelection");
    const CreateWordRequest request = requestFor(entry, session_.api.language());
    AddedWord added;
    try {
        // checkBook covers the account too, through ownedBooks, so one check is enough in either
        // case.
        added = co_await queue_.add(
            {request, bookId}, bookId.isEmpty() ? checkAccount() : checkBook(bookId));
    } catch (const HttpFailure &) {
        // the wordbook was just deleted
        if (isNotFound(std::current_exception())) throw GameDictionaryFailure("invalidBook");
        throw;
    }
    const WordResponse &word = added.word;
    // A word that existed before may come from another entry, so the entry id has to match only
    // for a new word.
    if (word.userId != session_.userId || (added.isNew && word.dictionaryEntryId != entry.id))
        throw GameDictionaryFailure("invalidResponse");
    co_return word;
}
