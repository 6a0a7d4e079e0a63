/*
 * Saves dictionary entries as words of the learner and files them in wordbooks. `save` looks for
 * an existing word through `wordOf` and creates one only if there is none, then adds it to the
 * book if one was given. Saves of the same entry that overlap share one task in `making_`.
 */
#include "game_dictionary_repository.h"
#include "domain/scan/entry_texts.h"
#include "game_terms.h"
#include "game_text_search.h"
#include "session.h"
#include <QRegularExpression>

GameDictionaryRepository::GameDictionaryRepository(Session &session)
    : session_(session), words_(session.the<WordRepository>()), wordbooks_(session.the<WordbookRepository>()) {}

Task<QList<WordbookResponse>> GameDictionaryRepository::ownedBooks() {
    QList<WordbookResponse> books = (co_await wordbooks_.owned()).wordbooks;
    // Leaves only books that the learner owns and that are not system books.
    books.removeIf([this](const WordbookResponse &book) { return book.system || book.userId != session_.userId; });
    co_return books;
}

Task<WordResponse> GameDictionaryRepository::save(DictionaryResult entry, QString bookId) {
    // A second save during the first finds its task here and sends no request of its own. The
    // entry must have an ID.
    auto making = making_.find(*entry.id);
    if (making == making_.end()) making = making_.emplace(*entry.id, wordOf(entry)).first;
    // A copy, because another waiting save may erase the map's entry first.
    const Task<WordResponse> made = making->second;
    std::exception_ptr failure;
    std::optional<WordResponse> word;
    try {
        word = co_await made;
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    // Erased after a failure too, or later saves would get the same old failure again.
    making_.erase(*entry.id);
    if (failure) std::rethrow_exception(failure);
    // If filing fails, the word remains, and the next save finds it and only files it.
    if (!bookId.isEmpty()) co_await file(word->id, bookId);
    co_return *word;
}

Task<> GameDictionaryRepository::file(QString wordId, QString bookId) {
    try {
        co_await wordbooks_.addWord(bookId, wordId);
    } catch (const std::exception &) {
        if (answered(std::current_exception(), 404)) throw GameDictionaryFailure("invalidBook");
        throw;
    }
}

Task<WordResponse> GameDictionaryRepository::wordOf(DictionaryResult entry) {
    if (const auto word = co_await existing(entry)) co_return *word;
    static const QRegularExpression level("[1-5]");
    // The first digit from 1 to 5 counts, so "jlpt-n3" gives 3. Without a level the text is empty
    // and the word gets none.
    const auto digit = level.match(entry.jlpt.value(0));
    const DictionarySense sense = entry.senses.value(0);
    try {
        co_return co_await words_.create({.dictionaryEntryId = *entry.id,
                                          .jlptLevel = digit.hasMatch() ? std::optional(digit.captured().toInt()) : std::nullopt,
                                          .meaning = gameEntryMeaning(entry, session_.api.language()),
                                          .partOfSpeech = sense.partsOfSpeech.isEmpty() ? std::nullopt : std::optional(sense.partsOfSpeech.first()),
                                          .reading = entry.japanese[0].reading,
                                          .tags = entry.tags.value_or(QStringList()),
                                          .term = entryTerm(entry)});
    } catch (const std::exception &) {
        // Only a conflict leads to the second search; other failures go to the caller.
        if (!answered(std::current_exception(), 409)) throw;
    }
    if (const auto word = co_await existing(entry)) co_return *word;  // somebody else was quicker
    throw std::runtime_error("The word exists, and nobody finds it");
}

Task<std::optional<WordResponse>> GameDictionaryRepository::existing(DictionaryResult entry) {
    const auto found = (co_await words_.search(entryTerm(entry))).words;
    // Different entries can share a term, so the ID decides.
    const auto word = std::ranges::find(found, *entry.id, &WordResponse::dictionaryEntryId);
    co_return word == found.end() ? std::nullopt : std::optional(*word);
}
