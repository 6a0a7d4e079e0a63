/*
 * Reads and changes wordbooks, their words and subscriptions on the server, and signals each
 * change once it has succeeded. Changes are retried if unanswered, unless a newer one with the
 * same key in `newest_` has begun. Creating and copying can't simply be repeated, so they share
 * `lost_` and `complete`, which looks for the wordbook of a lost request among the learner's own.
 */
#include "wordbook_repository.h"
#include "data/api/account_api.h"
#include "data/api/word.h"
#include "retry_unanswered.h"

// Awaits the answer and signals `nameTaken` on a conflict (409). The error is rethrown, so the
// caller still has to handle it.
template <class T>
static Task<T> reportTakenName(WordbookRepository &wordbooks, Task<T> answer) {
    try {
        co_return co_await answer;
    } catch (const std::exception &) {
        if (answered(std::current_exception(), 409)) emit wordbooks.nameTaken();
        throw;
    }
}

// Without a limit the server decides how long the page is, so callers that need all words must
// compare with `totalCount`.
Task<WordListResponse> WordbookRepository::words(QString id, std::optional<int> limit, int offset) {
    return notifyIfRemoved(
        *this, id, api_.wordbookController().getWords(id, limit, offset, api_.language()));
}

Task<WordbookItemResponse> WordbookRepository::addWord(QString id, QString wordId) {
    // `addWords` and `removeWord` use the same key of wordbook and word. Removing the word
    // therefore stops the retry of an older addition, which would bring it back, but other words
    // aren't affected.
    const auto item = co_await retryUnanswered(
        *this, [=, this] { return api_.wordbookController().addWord(id, {wordId}); },
        newest_.begin(id + wordId));
    emit wordsAdded(id);
    emit wordsChanged(id);
    // Another ID means that the wordbook got a copy of the word, so the learner has a new word.
    if (item.wordId != wordId) emit wordPoolChanged();
    co_return item;
}

Task<AddWordsResponse> WordbookRepository::addWords(QString id, QStringList wordIds) {
    int attempts = 0;
    QList<std::function<bool()>> newest;
    // Each word gets its own check, since it can be added or removed individually while this
    // request is running.
    for (const QString &wordId : wordIds) newest += newest_.begin(id + wordId);
    auto answer = co_await retryUnanswered(
        *this,
        [=, this, &attempts] {
            ++attempts;
            return api_.wordbookController().addWords(id, {wordIds});
        },
        [=] {
            // One outdated word stops the retry of the whole batch: if A, B and C are added and B
            // is removed meanwhile, repeating the request would add B again.
            return std::ranges::all_of(newest, [](const auto &isNewest) { return isNewest(); });
        });
    // The second response may not count words that the first attempt added. For five words, 5 is
    // reported instead, even if some were there before.
    if (attempts > 1) answer.added = int(wordIds.size());  // the first one may have added them
    emit wordsAdded(id);
    emit wordsChanged(id);
    emit wordPoolChanged();
    co_return answer;
}

Task<> WordbookRepository::removeWord(QString id, QString wordId) {
    co_await removeIdempotently(
        *this, [=, this] { return api_.wordbookController().removeWord(id, wordId); },
        newest_.begin(id + wordId));
    emit wordsChanged(id);
}

Task<WordbookResponse> WordbookRepository::create(
    CreateWordbookRequest wordbook, QString firstName) {
    // The request in the form of an update, with which `complete` can correct a wordbook found
    // later. A missing description becomes empty, so that it replaces an earlier one.
    const UpdateWordbookRequest wanted{.description = wordbook.description.value_or(""),
        .name = wordbook.name,
        .shared = wordbook.shared,
        .tags = wordbook.tags};
    // The key stays the first name: if "Travel" was lost and is corrected to "Trip", the attempt
    // is still found under "Travel".
    const auto made = co_await createIdempotently<WordbookResponse, UpdateWordbookRequest>(
        *this, lost_, firstName.isEmpty() ? wordbook.name : firstName, wanted,
        [=, this] { return reportTakenName(*this, api_.wordbookController().create1(wordbook)); },
        [=, this](auto lost) { return complete(wanted, lost); });
    emit added(made);
    co_return made;
}

// Fields missing in the request are compared with themselves and so always match. `copy` relies on
// this, as it sends neither `shared` nor `tags`.
static bool isMadeBy(const UpdateWordbookRequest &request, const WordbookResponse &wordbook) {
    return wordbook.name == request.name &&
        wordbook.description.value_or("") == request.description &&
        wordbook.shared == request.shared.value_or(wordbook.shared) &&
        wordbook.tags == request.tags.value_or(wordbook.tags);
}

/// Finds the wordbook of a lost creation, and corrects it.
Task<std::optional<WordbookResponse>> WordbookRepository::complete(
    UpdateWordbookRequest wordbook, LostCreation<UpdateWordbookRequest> lost) {
    // Only own wordbooks are searched, so unlike for words no user ID has to be compared. The
    // first match is updated to what is wanted now.
    for (const WordbookResponse &each : (co_await owned()).wordbooks)
        if (lost.mayBe(each.createdAt) && std::ranges::any_of(lost.sent, [&](const auto &request) {
                return isMadeBy(request, each);
            }))
            co_return co_await update(each.id, wordbook);
    co_return std::nullopt;
}

Task<WordbookResponse> WordbookRepository::update(QString id, UpdateWordbookRequest changes) {
    // The retry is innermost, so a name conflict or a missing wordbook is reported only for the
    // final outcome, not for an attempt that is repeated.
    const auto wordbook = co_await reportTakenName(*this,
        notifyIfRemoved(*this, id,
            retryUnanswered(
                *this, [=, this] { return api_.wordbookController().update2(id, changes); },
                newest_.begin(id))));
    emit changed(wordbook);
    co_return wordbook;
}

Task<> WordbookRepository::remove(QString id) {
    co_await notifyIfRemoved(*this, id,
        removeIdempotently(*this, [=, this] { return api_.wordbookController().delete1(id); }));
    emit removed(id);
}

Task<SubscriptionResponse> WordbookRepository::subscribe(QString id) {
    // Shares its key with `unsubscribe` and `update`, so that unsubscribing meanwhile prevents a
    // late retry from subscribing again.
    const auto subscription = co_await notifyIfRemoved(*this, id,
        retryUnanswered(
            *this, [=, this] { return api_.wordbookController().subscribe(id); },
            newest_.begin(id)));
    emit subscriptionChanged(id, true);
    emit wordPoolChanged();
    co_return subscription;
}

Task<> WordbookRepository::unsubscribe(QString id) {
    co_await removeIdempotently(
        *this, [=, this] { return api_.wordbookController().unsubscribe(id); }, newest_.begin(id));
    emit subscriptionChanged(id, false);
    emit wordPoolChanged();
}

Task<WordbookResponse> WordbookRepository::copy(
    QString id, QString name, std::optional<QString> description) {
    const UpdateWordbookRequest wanted{.description = description.value_or(""), .name = name};
    // The key is the ID of the original, so a second attempt to copy it under another name can
    // still find the lost copy.
    const auto made = co_await createIdempotently<WordbookResponse, UpdateWordbookRequest>(
        *this, lost_, id, wanted,
        [=, this] {
            return reportTakenName(*this,
                notifyIfRemoved(*this, id,
                    api_.wordbookController().copy(
                        id, {.description = description, .name = name})));
        },
        [=, this](auto lost) { return complete(wanted, lost); });
    emit added(made);
    // Unlike a new wordbook, a copy brings words with it.
    emit wordPoolChanged();
    co_return made;
}

Task<> WordbookRepository::blockOwner(QString userId) {
    // No check for newer changes is passed, so only the missing response and the elapsed time
    // decide on the retry.
    co_await retryUnanswered(*this, [=, this] { return api_.userBlockController().block(userId); });
    emit ownerBlocked(userId);
    emit wordPoolChanged();
}
