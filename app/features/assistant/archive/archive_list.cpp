#include "archive_list.h"
#include "core/json/json.h"
#include "data/http/api_failure.h"

void ArchiveList::follow(const AiArchiveInfo &info) {
    if (generation_ != *info.generation) {
        generation_ = *info.generation;
        entries_.clear();
        forget();
    }
    latest_ = *info.revision;
    size_ = info.sessionCount;
    if (state_ == ReadingAll && !after_) revision_ = latest_;
    if (isReading() || revision_ == latest_) return;
    revision_ = latest_;
    state_ = ReadingLikely;
    sought_ += findLikely_();
}

void ArchiveList::forget() {
    state_ = ReadingAll;
    revision_ = latest_;
    after_.reset();
    sought_.clear();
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
    while (state_ == ReadingAll || !sought_.isEmpty()) {
        const auto cursor = state_ == ReadingAll ? after_ : cursorOf(sought_.first());
        const QString revision = latest_;
        std::exception_ptr conflict;
        try {
            const AiArchivePage page =
                co_await client_.getAiArchiveSessions(cursor, generation_, revision);
            if (page.generation != generation_ || page.revision != revision ||
                (page.nextCursor && page.nextCursor == cursor))
                throw JsonFormatError("Archive manifest changed");
            take(page, cursor);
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

void ArchiveList::take(const AiArchivePage &page, const std::optional<QString> &cursor) {
    for (const AiArchiveSession &session : page.sessions) {
        const auto known = revisionOf(session.sessionKey);
        if (known != session.revision && known != "") changeFound_ = latest_;
        entries_[session.sessionKey] = {session.revision, cursor};
    }
    if (state_ == ReadingAll) {
        after_ = page.nextCursor;
        if (!after_) state_ = Complete;
        return;
    }
    const auto wasHere = [&](const QString &key) { return cursorOf(key) == cursor; };
    const bool otherOrder = std::ranges::any_of(
        sought_, [&](const QString &key) { return wasHere(key) && revisionOf(key) == ""; });
    sought_.removeIf(wasHere);
    if (otherOrder) return forget();
    if (state_ != ReadingLikely || !sought_.isEmpty()) return;
    if (changeFound_ == latest_ && size() == size_) state_ = Probable;
    else forget();
}

/// If nothing else had changed before the upload, the list remains current. The change of another
/// device during the upload would only be found with its next one, or after a restart.
void ArchiveList::uploaded(
    const QString &key, const AiArchiveInfo &before, const AiArchiveInfo &after) {
    if (before.revision == revision_) revision_ = *after.revision;
    latest_ = *after.revision;
    entries_.insert(key, {"", cursorOf(key)});
    sought_ += key;
}

/// What was added since its page was read may have moved the conversation to one of the next.
Task<QString> ArchiveList::readUploaded(QString key) {
    auto cursor = cursorOf(key);
    try {
        for (int pages = 0; pages < 3; ++pages) {
            const AiArchivePage page =
                co_await client_.getAiArchiveSessions(cursor, generation_, latest_);
            for (const AiArchiveSession &session : page.sessions)
                if (const auto known = entries_.find(session.sessionKey); known != entries_.end())
                    known->cursor = cursor;
            const auto found = std::ranges::find(page.sessions, key, &AiArchiveSession::sessionKey);
            if (found != page.sessions.end()) {
                sought_.removeAll(key);
                co_return entries_[key].revision = found->revision;
            }
            if (!page.nextCursor) break;
            cursor = page.nextCursor;
        }
    } catch (const HttpFailure &) {}
    co_return "";
}

std::optional<QString> ArchiveList::revisionOf(const QString &key) const {
    const auto entry = entries_.find(key);
    return entry == entries_.end() ? std::nullopt : std::optional(entry->revision);
}
