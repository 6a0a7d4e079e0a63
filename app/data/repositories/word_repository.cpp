/*
 * Reads and changes the learner's words on the server and signals the results. Most reads first
 * give waiting mastered marks a chance to be sent, so that the responses include them. Answers
 * about a single word pass through `follow` or `notifyIfRemoved`, which report copies and missing
 * words. Updates and deletions are retried if unanswered, while a creation without a response is
 * looked up later by `complete`, to avoid a duplicate.
 */
#include "word_repository.h"
#include "core/convert.h"
#include "core/json/codec.h"
#include "core/rebase.h"
#include "core/waiting.h"
#include "data/api/account_api.h"
#include "data/api/dictionary_api.h"
#include "data/api/examples_api.h"
#include "data/api/quelta_api_client.h"
#include "data/api/reference_api.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "mastered_marks.h"
#include "notify_if_removed.h"
#include "retry_unanswered.h"

using namespace std::chrono_literals;

WordRepository::WordRepository(
    QueltaApiClient &api, Preferences &preferences, const QString &userId)
    : api_(api), marks_(std::make_unique<MasteredMarks>(api, *this, preferences, userId)) {}

WordRepository::~WordRepository() = default;

Task<> WordRepository::sendMarksFirst() {
    // The time limit keeps a slow connection from holding up each read for longer than about two
    // seconds.
    if (marks_->areWaiting()) co_await waitWithTimeout(*this, 2s, sendMarks());
}

Task<WordListResponse> WordRepository::list(
    WordListScope::Value scope, WordSort::Value sort, int limit, int offset) {
    co_await sendMarksFirst();
    co_return co_await api_.wordController().list(
        wireName(sort), limit, wireName(scope), offset, api_.language());
}

Task<int> WordRepository::count(WordListScope::Value scope) {
    // Requests a page of one word just for its total: with 120 words, one is transferred and the
    // result is 120.
    co_return (co_await list(scope, WordSort::Newest, 1)).totalCount;
}

Task<WordListResponse> WordRepository::allActive() {
    co_await sendMarksFirst();
    co_return co_await api_.wordController().list("newest", {}, "active", 0, api_.language());
}

Task<WordListResponse> WordRepository::random(int count, WordListScope::Value scope) {
    co_await sendMarksFirst();
    co_return co_await api_.wordController().list(
        "random", count, wireName(scope), 0, api_.language());
}

Task<WordListResponse> WordRepository::search(QString query) {
    co_await sendMarksFirst();
    co_return co_await api_.wordController().search(query, api_.language());
}

Task<WordResponse> WordRepository::get(QString id, std::optional<QString> language) {
    co_await sendMarksFirst();
    co_return co_await follow(
        id, api_.wordController().get1(id, language.value_or(api_.language())));
}

Task<WordResponse> WordRepository::create(CreateWordRequest word) {
    // The key has only the entry and the term, so an attempt with other fields edited, such as the
    // meaning, still has the key of the lost one.
    const auto made = co_await createIdempotently<WordResponse, CreateWordRequest>(
        *this, lost_, word.dictionaryEntryId + ' ' + word.term, word,
        [=, this] { return api_.wordController().create(api_.language(), word); },
        [=, this](auto lost) { return complete(word, lost); });
    emit added(made);
    co_return made;
}

/// Whether the word has everything that was sent. The server may have completed it, and chosen
/// another dictionary entry.
static bool isMadeBy(const CreateWordRequest &request, const WordResponse &word) {
    // Both are converted to the same type, so that their fields have the same names and can be
    // compared one by one.
    const Json sent = encode(convert<UpdateWordRequest>(request)),
               made = encode(convert<UpdateWordRequest>(word));
    // A field that wasn't sent can't rule a word out, as the server may have filled it in.
    for (const auto &[field, value] : sent.items())
        if (!value.is_null() && value != made[field]) return false;
    return true;
}

UpdateWordRequest changesBetween(const CreateWordRequest &from, const CreateWordRequest &to) {
    const Json before = encode(from);
    Json changes = encode(to);
    for (const auto &[field, value] : changes.items()) {
        // Null means "leave unchanged" in an update. If a text "x" is kept, the field becomes
        // null; if it is removed, "" is sent to clear it. A removed number stays null, so the
        // server keeps the old one.
        if (value == before[field]) value = nullptr;
        else if (value.is_null() && before[field].is_string()) value = "";
    }
    return decode<UpdateWordRequest>(changes);
}

/// Finds the word of a lost creation, and corrects it. Somebody else's wordbook may have the same.
Task<std::optional<WordResponse>> WordRepository::complete(
    CreateWordRequest word, LostCreation<CreateWordRequest> lost) {
    const QString userId = (co_await api_.authController().me()).id;
    for (const WordResponse &each : (co_await search(word.term)).words) {
        // The search can return words of other users, which must not be edited, and words whose
        // time of creation doesn't fit the lost request.
        if (each.userId != userId || !lost.mayBe(each.createdAt)) continue;
        // Several attempts may have been lost, and any of them may have made this word.
        if (std::ranges::none_of(lost.sent, [&](const auto &sent) { return isMadeBy(sent, each); }))
            continue;
        const auto made =
            editedSince(lost.sent.first(), lost.sent, convert<CreateWordRequest>(each));
        // Sends only what differs between the word as made and as wanted now, so that the other
        // fields stay as they are on the server.
        co_return co_await update(each.id, changesBetween(made, word));
    }
    co_return std::nullopt;
}

Task<WordResponse> WordRepository::follow(QString id, Task<WordResponse> answer) {
    const auto word = co_await notifyIfRemoved(*this, id, answer);
    // A different ID means that the answer is about the learner's copy. Callers have to continue
    // with `word.id`, since `id` still belongs to the original.
    if (word.id != id) emit copied(id, word);
    co_return word;
}

Task<WordResponse> WordRepository::update(
    QString id, UpdateWordRequest changes, std::optional<QString> language) {
    // Determined once, so that a retry writes the same language even if the learner switches it in
    // between.
    const QString written = language.value_or(api_.language());
    auto word = co_await follow(id,
        retryUnanswered(
            *this, [=, this] { return api_.wordController().update1(id, written, changes); },
            newest_.begin(id)));
    try {
        // The response has the meaning in the written language, but listeners of `changed` expect
        // the learner's. Uses `word.id`, because the update may have made a copy.
        if (written != api_.language()) word = co_await get(word.id);
    } catch (const std::exception &) {
        // The update itself has succeeded, so this isn't an error. `changed` is left out, or lists
        // would show a meaning in the wrong language.
        co_return word;  // changed, but its meaning in this language is unknown
    }
    emit changed(word);
    co_return word;
}

Task<WordResponse> WordRepository::setMastered(WordResponse word, bool mastered) {
    return marks_->set(word, mastered);
}

Task<> WordRepository::sendMarks() { return marks_->send(); }

Task<> WordRepository::remove(QString id) {
    // If the first attempt already finds no word, the error is rethrown and the signal below is
    // skipped. Not found counts as success only after a retry.
    co_await notifyIfRemoved(*this, id,
        removeIdempotently(*this, [=, this] { return api_.wordController().delete_(id); }));
    emit removed(id);
}

Task<QSet<QString>> WordRepository::existingTerms(QStringList terms) {
    // Waiting marks needn't be sent first, since they don't affect which terms exist.
    const QStringList existing = (co_await api_.wordController().existingTerms({terms})).existing;
    co_return {existing.begin(), existing.end()};
}

Task<WordExampleListResponse> WordRepository::examples(QString entryId) {
    return api_.wordExampleController().listForEntry(entryId);
}

Task<IdiomListResponse> WordRepository::idioms(QString entryId) {
    return api_.idiomController().listIdiomsForEntry(entryId);
}

Task<DictionaryEntrySiblingListResponse> WordRepository::siblings(QString entryId) {
    return api_.dictionaryEntrySiblingController().listSiblingsForEntry(entryId, api_.language());
}

Task<> WordRepository::requestMissingContent(QString entryId, RequestContentRequestKind kind) {
    return retryUnanswered(*this, [=, this] {
        return api_.dictionaryContentRequestController().requestEntryContent(entryId, {kind});
    });
}
