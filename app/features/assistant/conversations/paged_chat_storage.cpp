#include "paged_chat_storage.h"
#include "core/json/codec.h"
#include "domain/assistant/chat_scope.h"
#include "domain/text/letters.h"
#include <QRegularExpression>
#include <QUuid>

namespace {

constexpr int chunkLength = 8192;     // characters of messages
constexpr qsizetype pageLength = 50;  // conversations per page of the index

std::optional<std::string> latestUserTime(const Json &messages) {
    std::optional<std::string> latest;
    for (const Json &message : messages)
        if (message.value("role", "") == "user")
            latest = std::max(latest, std::optional(message.value("createdAt", "")));
    return latest;
}

/// Omits tool calls.
int countVisible(const Json &messages) {
    return int(std::ranges::count_if(messages, [](const Json &message) {
        const std::string role = message.value("role", "");
        return role == "user" ||
            (role == "assistant" &&
                (message.value("status", "") != "complete" ||
                    std::ranges::any_of(message.at("content"), [](const Json &block) {
                        return !QString::fromStdString(block.value("text", "")).trimmed().isEmpty();
                    })));
    }));
}

/// The chunks are stored as "pages", their earlier name.
Json entryOf(const ChatRecord &record) {
    return {{"metadata", record.about}, {"body", encode(record.body)}, {"pages", record.chunks},
        {"count", record.count}, {"seen", record.seen},
        {"latestUserAt", record.latestUserAt ? Json(*record.latestUserAt) : Json()}};
}

ChatRecord recordOf(const Json &entry) {
    Entries entries(entry);
    ChatRecord record{.about = entries["metadata"],
        .body = decodeText(entries["body"]),
        .chunks = decode<int>(entries["pages"]),
        .count = decode<int>(entries["count"])};
    const Json &seen = entries["seen"];  // missing in earlier versions
    record.seen = seen.is_number_integer() ? seen.get<int>() : record.count;
    if (const Json &latest = entries["latestUserAt"]; latest.is_string())
        record.latestUserAt = latest.get<std::string>();
    return record;
}

/// Reconstructs metadata from the messages. Titles from other sources take precedence.
Json metadataFrom(const Json &messages) {
    const QString key = decodeText(messages.front().at("sessionId"));
    static const QRegularExpression parts("\\A([a-z]+)(?:-session)?(?::([^#]*))?");
    const auto found = parts.match(key);
    QString title;
    for (const Json &block : messages.front().at("content"))
        if (block.value("type", "") == "text" && title.isEmpty()) title = decodeText(block["text"]);
    return {{"sessionKey", encode(key)}, {"title", encode(firstWords(title.simplified(), 40))},
        {"titleOrigin", "legacy"}, {"titleGenerationAttempted", true},
        {"scope", encode(found.captured(1))},
        {"scopeEntityId", found.hasCaptured(2) ? encode(found.captured(2)) : Json()},
        {"updatedAt", messages.back().at("createdAt")}, {"responseLanguage", nullptr}};
}

}  // namespace

QString ChatRecord::key() const { return QString::fromStdString(about.value("sessionKey", "")); }

PagedChatStorage::PagedChatStorage(Preferences &preferences, const QString &userId)
    : preferences_(preferences),
      prefix_(conversationKeyPrefix + userId + ':'),
      earlier_("ai_chat_local_v3:" + userId) {
    try {
        read();
    } catch (const std::exception &failure) {
        qWarning("Some conversations can't be read: %s", failure.what());
    }
}

/// Reads the index. Unreadable parts stay on the disk, and their conversations are recovered from
/// the messages.
void PagedChatStorage::read() {
    const auto stored = [this](const char *kind) { return preferences_.keys(prefix_ + kind); };
    QStringList pages = stored("index:");
    if (pages.isEmpty() && stored("head").isEmpty() && stored("body:").isEmpty()) {
        if (const auto earlier = preferences_.text(earlier_)) migrate(*earlier);
        return;
    }
    bool whole = false, even = true;
    try {
        pages = indexPages();
        whole = true;
    } catch (const std::exception &) {
        // The pages are found without the list.
    }
    for (const QString &page : pages) {
        even &= records_.size() % pageLength == 0;  // earlier versions had pages with gaps
        whole &= readIndex(page);
    }
    whole &= !forgetUnwritten();
    if (!whole) recoverLost();
    else if (even && !pages.isEmpty()) indexId_ = pages[0].section(':', -2, -2);
}

QStringList PagedChatStorage::indexPages() const {
    const Json head = parseJson(preferences_.text(prefix_ + "head").value());
    QStringList pages;
    for (int page = 0; page < head.at("pages"); ++page)
        pages += prefix_ + "index:" + decodeText(head.at("id")) + ':' + QString::number(page);
    return pages;
}

/// Returns whether the page was intact. Entries of a damaged page are parsed individually.
bool PagedChatStorage::readIndex(const QString &page) {
    QString text;
    try {
        text = preferences_.text(page).value();
        earlierIndex_ += page;
        QList<ChatRecord> records;
        for (const Json &entry : parseJson(text)) records += recordOf(entry);
        for (const ChatRecord &record : records) take(record);
        return true;
    } catch (const std::exception &failure) {
        qWarning("A page of the conversations' index can't be read: %s", failure.what());
    }
    static const QString beginning = "{\"metadata\":";
    for (const QString &rest : text.split(beginning).sliced(1)) {
        try {
            take(recordOf(parseJson(beginning + rest.chopped(1))));
        } catch (const std::exception &) {
            // It is recovered from its messages.
        }
    }
    return false;
}

/// If a damaged index has duplicates, the newer entry wins.
void PagedChatStorage::take(const ChatRecord &record) {
    const auto known = places_.constFind(record.key());
    if (known == places_.cend()) {
        places_[record.key()] = records_.size();
        records_ += record;
    } else if (entryOf(records_[*known].about, "updatedAt") < entryOf(record.about, "updatedAt"))
        records_[*known] = record;
}

/// A full disk may have taken the index but not the messages that it tells of. Gives whether that
/// happened. Their number stays, which tells that there were some.
bool PagedChatStorage::forgetUnwritten() {
    bool found = false;
    for (ChatRecord &record : records_) {
        const QString body = prefix_ + "body:" + record.body + ':';
        if (!record.chunks || !preferences_.keys(body).isEmpty()) continue;
        record = {.about = record.about, .count = record.count, .seen = record.seen};
        found = true;
    }
    return found;
}

/// Messages of which the index doesn't tell, or no longer: those before the unwritten ones.
void PagedChatStorage::recoverLost() {
    const QString bodies = prefix_ + "body:";
    QMap<QString, int> lost;
    for (const QString &key : preferences_.keys(bodies))
        ++lost[key.sliced(bodies.size()).section(':', 0, 0)];
    for (const ChatRecord &record : std::as_const(records_)) lost.remove(record.body);
    for (const auto &[body, chunks] : lost.asKeyValueRange()) {
        ChatRecord record{.about = {}, .body = body, .chunks = chunks};
        try {
            const Json messages = this->messages(record);
            if (messages.empty()) continue;
            record.about = metadataFrom(messages);
            record.count = int(messages.size());
            record.seen = countVisible(messages);
            record.latestUserAt = latestUserTime(messages);
        } catch (const std::exception &) { continue; }
        const auto known = places_.constFind(record.key());
        if (known == places_.cend()) take(record);
        else if (ChatRecord &empty = records_[*known]; !empty.chunks)
            record.about = empty.about, empty = record;
    }
}

/// Migrates from earlier versions, which stored all conversations in one text.
void PagedChatStorage::migrate(const QString &earlier) {
    QList<ChatRecord> records;
    const Json all = parseJson(earlier);
    for (Json session : all.at("sessions")) {
        const Json messages = session.at("messages");
        session.erase("messages");
        records += {.about = session, .messages = messages};
    }
    keepAll(std::move(records)).detach();
}

const ChatRecord *PagedChatStorage::find(const QString &key) const {
    const auto place = places_.constFind(key);
    return place == places_.cend() ? nullptr : &records_[*place];
}

QStringList PagedChatStorage::chunks(const ChatRecord &record) const {
    QStringList chunks;
    for (int number = 0; number < record.chunks; ++number) {
        const auto text = preferences_.text(chunkKey(record.body, number));
        if (!text) throw PreferencesFailure("Part of a conversation missing");
        chunks += *text;
    }
    return chunks;
}

QString PagedChatStorage::text(const ChatRecord &record) const {
    if (record.count && !record.chunks) throw PreferencesFailure("All messages are missing");
    return record.chunks ? chunks(record).join("") : "[]";
}

Json PagedChatStorage::messages(const ChatRecord &record) const {
    try {
        return parseJson(text(record));
    } catch (const std::exception &) {
        unreadable_ += record.body;
        throw;
    }
}

Task<bool> PagedChatStorage::keep(ChatRecord changed) {
    QList<ChatRecord> one;
    one += std::move(changed);  // a list in braces would copy all messages
    return keepAll(std::move(one));
}

Task<bool> PagedChatStorage::keepAll(QList<ChatRecord> changed) {
    Preferences::Changes changes;
    QSet<qsizetype> pages;
    for (ChatRecord &record : changed) {
        const qsizetype place = places_.value(record.key(), records_.size());
        if (record.messages) write(record, changes);
        if (place == records_.size()) records_ += ChatRecord(), places_[record.key()] = place;
        const ChatRecord before = std::exchange(records_[place], record);
        const bool goes = before.body != record.body && !unreadable_.contains(before.body);
        for (int number = 0; goes && number < before.chunks; ++number)
            changes[chunkKey(before.body, number)] = std::nullopt;
        pages += place / pageLength;
    }
    writeIndex(pages, changes);
    return preferences_.change(changes);
}

/// Only writes messages that aren't stored yet.
void PagedChatStorage::write(ChatRecord &record, Preferences::Changes &changes) const {
    const Json messages = *std::exchange(record.messages, std::nullopt);
    const QStringList next = piecesOf(jsonText(messages), chunkLength);
    try {
        if (record.count == int(messages.size()) && record.chunks == next.size() &&
            chunks(record) == next)
            return;
    } catch (const PreferencesFailure &) {
        // save the new messages even if the old ones are lost
    }
    record.body = QUuid::createUuid().toString(QUuid::WithoutBraces);
    record.chunks = int(next.size());
    record.count = int(messages.size());
    record.seen = countVisible(messages);
    record.latestUserAt = latestUserTime(messages);
    for (int number = 0; number < record.chunks; ++number)
        changes[chunkKey(record.body, number)] = next[number];
}

/// Writes these pages, or the whole index if it has to be rebuilt.
void PagedChatStorage::writeIndex(QSet<qsizetype> pages, Preferences::Changes &changes) {
    const qsizetype count = (records_.size() + pageLength - 1) / pageLength;
    if (indexId_.isEmpty()) {
        for (const QString &page : std::exchange(earlierIndex_, {})) changes[page] = std::nullopt;
        indexId_ = QUuid::createUuid().toString(QUuid::WithoutBraces);
        for (qsizetype page = 0; page < count; ++page) pages += page;
    }
    for (const qsizetype page : std::as_const(pages)) {
        Json entries = Json::array();
        const qsizetype first = page * pageLength;
        for (auto place = first; place < std::min(first + pageLength, records_.size()); ++place)
            entries.push_back(entryOf(std::as_const(records_)[place]));
        changes[prefix_ + "index:" + indexId_ + ':' + QString::number(page)] = jsonText(entries);
    }
    const QString head = jsonText({{"id", encode(indexId_)}, {"pages", count}});
    if (preferences_.text(prefix_ + "head") != head) changes[prefix_ + "head"] = head;
}

QStringList PagedChatStorage::extraTexts(const QString &prefix) const {
    const QString whole = prefix_ + "beside:" + prefix;
    QStringList names;
    for (const QString &key : preferences_.keys(whole)) names += key.sliced(whole.size());
    return names;
}

QString PagedChatStorage::extraText(const QString &name) const {
    return preferences_.text(prefix_ + "beside:" + name).value_or("");
}

void PagedChatStorage::saveExtraText(const QString &name, const QString &text) {
    if (text == extraText(name)) return;
    preferences_
        .change({{prefix_ + "beside:" + name, text.isEmpty() ? std::nullopt : std::optional(text)}})
        .detach();
}

Task<bool> PagedChatStorage::clear() {
    records_.clear();
    places_.clear();
    indexId_.clear();
    preferences_.remove(earlier_).detach();
    return preferences_.purge(prefix_);
}
