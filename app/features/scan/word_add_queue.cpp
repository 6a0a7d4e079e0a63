/*
 * Sends words to the server one by one and sorts them into added, owned before and failed. left_
 * counts the unfinished words of all running calls of add(); while it isn't 0, open_ keeps the
 * process alive and finish() holds back the sign-out.
 */
#include "word_add_queue.h"
#include "data/http/api_failure.h"
#include "scan_texts.h"
#include "session.h"
#include "ui.h"
#include "word_error.h"

using namespace std::chrono_literals;

WordAddQueue::WordAddQueue(Session &session)
    : words_(session.service<WordRepository>()), ui_(session.ui) {
    session.runBeforeSignOut([this] { return finish(); }, 30s, [this] { warnMissing(left_); });
    // nobody may sign in again
    connect(&session, &Session::suspended, this, [this] { open_.reset(); });
}

Task<AddedWords> WordAddQueue::add(QPointer<QObject> page, QList<CreateWordRequest> wanted) {
    AddedWords result;
    left_ += wanted.size();
    if (!open_) open_.emplace();
    try {
        // If the connection is lost at the third of 5 words, 2 are added and wanted still holds 3.
        // These are then taken off left_ and reported as failed.
        for (; !wanted.isEmpty(); wanted.removeFirst(), --left_) {
            const Outcome fate = co_await addOne(wanted.first());
            if (fate == Added) ++result.added;
            else if (fate == OwnedBefore) ++result.skipped;
            else result.failed += wanted.first();
        }
    } catch (const std::exception &) {
        // Offline: don't try the other words.
    }
    left_ -= wanted.size();
    if (left_ == 0) {
        // Other calls may still be running, so the lock is released only with the last word of
        // all.
        open_.reset();
        emit addedAll();
    }
    result.failed += wanted;
    if (!page && !result.failed.isEmpty()) warnMissing(result.failed.size());
    co_return result;
}

/// Only throws without a response.
Task<WordAddQueue::Outcome> WordAddQueue::addOne(CreateWordRequest word) {
    try {
        co_await words_.create(word);
        co_return Added;
    } catch (const std::exception &) {
        const auto failure = std::current_exception();
        // An answer from the server concerns this word alone; anything else ends the whole run in
        // add().
        if (!apiFailureOf(failure)) throw;
        co_return isDuplicateWordError(failure) ? OwnedBefore : Failed;
    }
}

Task<> WordAddQueue::finish() {
    co_await until(*this, &WordAddQueue::addedAll, [this] { return left_ == 0; });
}

void WordAddQueue::warnMissing(qsizetype count) const {
    ui_.warn(ui_.texts.scan().addFailed(int(count)));
}
