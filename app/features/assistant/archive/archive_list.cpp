#include "archive_list.h"
#include "core/json/json.h"
#include "data/http/api_failure.h"

void ArchiveList::follow(const AiArchiveInfo &info) {
    if (generation_ != *info.generation) {
        forget();
        entries_.clear();
        generation_ = *info.generation;
    }
    latest_ = *info.revision;
    const bool interrupted = !complete_ && after_;
    if (!interrupted && !isCurrent()) restart();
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
}

/// An uploaded conversation is on the page of the one that follows it in the order of the keys.
std::optional<QString> ArchiveList::nextCursor() const {
    if (!complete_) return after_;
    if (entries_.isEmpty()) return {};
    const auto entry = entries_.lowerBound(uploaded_.first());
    return entry == entries_.end() ? entries_.last().cursor : entry->cursor;
}

/// If another device changes the archive meanwhile, reading continues with the new state. What has
/// changed on earlier pages is found the next time.
Task<std::optional<AiArchivePage>> ArchiveList::next() {
    while (!complete_ || !uploaded_.isEmpty()) {
        const auto cursor = nextCursor();
        const QString revision = latest_;
        std::exception_ptr conflict;
        try {
            const AiArchivePage page =
                co_await client_.getAiArchiveSessions(cursor, generation_, revision);
            if (page.generation != generation_ || page.revision != revision ||
                (page.nextCursor && page.nextCursor == cursor))
                throw JsonFormatError("Archive manifest changed");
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
    const QString sought = complete_ ? uploaded_.first() : QString();
    for (const AiArchiveSession &session : page.sessions) {
        entries_[session.sessionKey] = {session.revision, cursor};
        uploaded_.removeOne(session.sessionKey);
    }
    if (!complete_) {
        after_ = page.nextCursor;
        complete_ = !after_;
    } else if (uploaded_.contains(sought)) restart();  // the server has another order
}

/// If nothing else had changed before the upload, the list remains current. The change of another
/// device during the upload would only be found with its next one, or after a restart.
void ArchiveList::uploaded(
    const QString &key, const AiArchiveInfo &before, const AiArchiveInfo &after) {
    if (before.revision == revision_) revision_ = *after.revision;
    latest_ = *after.revision;
    uploaded_ += key;
}

std::optional<QString> ArchiveList::revisionOf(const QString &key) const {
    const auto entry = entries_.find(key);
    return entry == entries_.end() ? std::nullopt : std::optional(entry->revision);
}
