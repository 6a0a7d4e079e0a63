#include "archive_list.h"
#include "core/json/json.h"
#include "data/http/api_failure.h"

void ArchiveList::follow(const AiArchiveInfo &info) {
    if (generation_ != *info.generation) {
        forget();
        entries_.clear();
        wasComplete_ = false;
        generation_ = *info.generation;
    }
    if (latest_ != *info.revision) changeFound_ = false;
    latest_ = *info.revision;
    size_ = info.sessionCount;
    const bool interrupted = complete_ ? !likely_.isEmpty() : after_.has_value();
    if (interrupted || isCurrent()) return;
    if (!complete_) return restart();
    revision_ = latest_;
    likely_ = findLikely_();
    if (likely_.isEmpty()) restart();
}

void ArchiveList::restart() {
    forget();
    revision_ = latest_;
}

void ArchiveList::forget() {
    revision_.clear();
    complete_ = false;
    after_.reset();
    uploaded_.clear();
    likely_.clear();
    mayHaveMissed_ = false;
}

std::optional<QString> ArchiveList::nextCursor() const {
    if (!complete_) return after_;
    return cursorOf(uploaded_.isEmpty() ? likely_.first() : uploaded_.first());
}

/// A new conversation is on the page of the one that follows it in the order of the keys.
std::optional<QString> ArchiveList::cursorOf(const QString &key) const {
    if (entries_.isEmpty()) return {};
    const auto entry = entries_.lowerBound(key);
    return entry == entries_.end() ? entries_.last().cursor : entry->cursor;
}

/// If another device changes the archive meanwhile, reading continues with the new state. What has
/// changed on earlier pages is found the next time.
Task<std::optional<AiArchivePage>> ArchiveList::next() {
    while (!complete_ || !uploaded_.isEmpty() || !likely_.isEmpty()) {
        const auto cursor = nextCursor();
        const QString revision = latest_;
        std::exception_ptr conflict;
        try {
            const AiArchivePage page =
                co_await client_.getAiArchiveSessions(cursor, generation_, revision);
            if (page.generation != generation_ || page.revision != revision ||
                (page.nextCursor && page.nextCursor == cursor))
                throw JsonFormatError("Archive manifest changed");
            take(page);
            co_return page;
        } catch (const HttpFailure &failure) {
            if (failure.status() != 409) throw;
            conflict = std::current_exception();
        }
        const AiArchiveInfo info = co_await client_.getAiArchiveInfo();
        if (info.generation != generation_ || info.revision == revision)
            std::rethrow_exception(conflict);
        follow(info);
    }
    co_return std::nullopt;
}

void ArchiveList::take(const AiArchivePage &page) {
    const auto cursor = nextCursor();
    const QString sought = complete_ ? uploaded_.value(0) : QString();
    for (const AiArchiveSession &session : page.sessions) {
        const bool isOurs = uploaded_.removeOne(session.sessionKey);
        changeFound_ |=
            wasComplete_ && !isOurs && revisionOf(session.sessionKey) != session.revision;
        entries_[session.sessionKey] = {session.revision, cursor};
    }
    if (!complete_) {
        after_ = page.nextCursor;
        complete_ = !after_;
        wasComplete_ |= complete_;
    } else if (uploaded_.contains(sought)) restart();  // the server has another order
    else if (uploaded_.isEmpty() && !likely_.isEmpty()) takeLikely(cursor);
}

/// Reads the whole list if the likely pages don't explain the new state of the archive.
void ArchiveList::takeLikely(const std::optional<QString> &cursor) {
    likely_.removeIf([&](const QString &key) { return cursorOf(key) == cursor; });
    if (!likely_.isEmpty()) return;
    if (changeFound_ && entries_.size() == size_) mayHaveMissed_ = true;
    else restart();
}

/// If nothing else had changed before the upload, the list remains current. The change of another
/// device during the upload would only be found with its next one, or after a restart.
void ArchiveList::uploaded(
    const QString &key, const AiArchiveInfo &before, const AiArchiveInfo &after) {
    if (before.revision == revision_) revision_ = *after.revision;
    latest_ = *after.revision;
    changeFound_ = false;
    uploaded_ += key;
}

std::optional<QString> ArchiveList::revisionOf(const QString &key) const {
    const auto entry = entries_.find(key);
    return entry == entries_.end() ? std::nullopt : std::optional(entry->revision);
}
