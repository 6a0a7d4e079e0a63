#include "chat_session_store.h"
#include "conversation_titles.h"
#include "core/background.h"
#include "core/json/codec.h"
#include "features/assistant/archive/conversation_merge.h"
#include "features/assistant/open_conversations.h"
#include "l10n/texts.h"
#include "session.h"
#include "ui.h"

using namespace std::chrono_literals;

namespace {

// followed by the user's ID: files that are to be deleted
const QString leaving = "ai_chat_files_leave:";

Json now() { return encode(DateTime::now()); }

/// A new title is later than the one it replaces, also if another device with a fast clock chose
/// that.
Json timeOfNewTitle(const Json &about) {
    const Json &replaced = entryOf(about, "titleUpdatedAt");
    const Moment earliest = replaced.is_string() ? decodeTime(replaced).moment() + 1ms : Moment();
    return encode(DateTime(std::max(momentNow(), earliest)));
}

/// Skips a damaged message.
void readInto(QList<ChatMessage> &messages, const Json &message) {
    try {
        messages += chatMessageFromPlainJson(message);
    } catch (const JsonError &failure) {
        qWarning("Skipping an invalid message: %s", failure.what());
    }
}

QSet<QString> attachmentsIn(const Json &messages) {
    QSet<QString> ids;
    for (const Json &message : messages) ids += attachmentIdsOf(message.at("content"));
    return ids;
}

}  // namespace

ChatScope scopeForSessionMeta(const ChatSessionMeta &meta) {
    const QString entity = meta.entityId.value_or("");
    if (meta.scopeKind == "word") return WordScope{entity};
    if (meta.scopeKind == "wordbook") return WordbookScope{entity};
    if (meta.scopeKind != "quiz") return GeneralScope();
    if (meta.key.startsWith("quiz-session:")) return QuizScope{.sessionId = entity};
    if (const auto date = studyDateIn(meta.key))
        return QuizScope{.sessionId = "quiz", .studyDate = date};
    return QuizScope{.wordId = meta.entityId};
}

ChatSessionStore::ChatSessionStore(Session &session)
    : session_(session),
      storage_(*session.platform.preferences, session.userId),
      files_(*session.platform.host, session.userId) {
    for (const QString &key : session.platform.preferences->keys(leaving))
        deleteFilesOf(key.sliced(leaving.size())).detach();
}

/// Nothing if it is invalid, as one of a newer version may be.
std::optional<ChatSessionMeta> ChatSessionStore::metaOf(const ChatRecord &record) const {
    try {
        ChatSessionMeta meta;
        Entries about(record.about);
        meta.key = decodeText(about["sessionKey"]);
        meta.title = translatedDefaultTitle(session_.ui.texts.currentLocale(), record.about)
                         .value_or(decodeText(about["title"]));
        meta.scopeKind = decodeText(about["scope"]);
        meta.entityId = decode<std::optional<QString>>(about["scopeEntityId"]);
        meta.updatedAt = decodeTime(about["updatedAt"]);
        meta.messageCount = record.count;
        meta.seenCount = record.seen;
        return meta;
    } catch (const JsonError &failure) {
        qWarning("Skipping an invalid conversation: %s", failure.what());
        return {};
    }
}

QList<ChatSessionMeta> ChatSessionStore::sessionIndex() const {
    QList<ChatSessionMeta> all;
    const QSet<QString> unsent = withUnsent();
    const QStringList undecided = storage_.extraTexts("proposed:");
    for (const ChatRecord &record : storage_.all()) {
        auto meta = metaOf(record);
        if (!meta) continue;
        meta->unsent = unsent.contains(record.key());
        meta->undecided = undecided.contains(record.key());
        all += *meta;
    }
    std::ranges::sort(
        all, std::greater(), [](const ChatSessionMeta &meta) { return meta.updatedAt.moment(); });
    return all;
}

QStringList ChatSessionStore::keys() const {
    QStringList keys;
    for (const ChatRecord &record : storage_.all()) keys += record.key();
    return keys;
}

std::optional<ChatRecord> ChatSessionStore::record(const QString &key) const {
    const ChatRecord *record = storage_.find(key);
    return record ? std::optional(*record) : std::nullopt;
}

std::optional<ChatSessionMeta> ChatSessionStore::find(const QString &key) const {
    const auto record = this->record(key);
    return record ? metaOf(*record) : std::nullopt;
}

std::optional<ChatSessionMeta> ChatSessionStore::lastConversation() const {
    std::optional<ChatSessionMeta> last;
    std::optional<std::string> latest;
    for (const ChatRecord &record : storage_.all()) {
        const Json entity = record.about.value("scopeEntityId", Json());
        const bool aboutSomething = record.about.value("scope", Json()) == "general" ||
            (entity.is_string() && entity != "");
        if (!aboutSomething || record.latestUserAt <= latest) continue;
        const auto meta = metaOf(record);
        if (!meta) continue;
        last = meta;
        latest = record.latestUserAt;
    }
    return last;
}

QList<ChatMessage> ChatSessionStore::load(const QString &key) const {
    const auto record = this->record(key);
    QList<ChatMessage> messages;
    if (!record || !record->count) return messages;
    try {
        for (const Json &message : storage_.messages(*record)) readInto(messages, message);
    } catch (const std::exception &failure) {
        qWarning("A conversation can't be read: %s", failure.what());
        emit damaged(key);
    }
    return fromFirstQuestion(messages);
}

AttachmentLabels ChatSessionStore::labels() const {
    return attachmentLabelsIn(session_.ui.texts.currentLocale());
}

/// Modifies a conversation. Returns nothing if `change` returns false.
std::optional<Task<bool>> ChatSessionStore::edit(const QString &key, const Edit &change) {
    auto record = this->record(key);
    if (closed_ || !record || !change(*record)) return {};
    return saveRecord(std::move(*record));
}

Task<bool> ChatSessionStore::saveRecord(ChatRecord record) {
    const auto safe = storage_.keep(std::move(record));
    emit changed();
    return safe;
}

void ChatSessionStore::ensureSession(const QString &key, ChatScopeKind kind, const QString &title,
    const std::optional<QString> &entityId) {
    if (closed_) return;
    if (hasSession(key)) {
        if (!title.isEmpty() && !isNamed(key))
            edit(key, [&](ChatRecord &record) {
                return std::exchange(record.about["title"], encode(title)) != encode(title);
            });
        return;
    }
    const QString name =
        title.isEmpty() ? defaultTitle(kind, session_.ui.texts.currentLocale()) : title;
    const Json about{{"sessionKey", encode(key)}, {"title", encode(name)},
        {"titleOrigin", "initial"}, {"titleGenerationAttempted", false}, {"scope", encode(kind)},
        {"scopeEntityId", encode(entityId)}, {"updatedAt", now()}, {"responseLanguage", nullptr}};
    saveRecord({.about = about, .messages = Json::array()}).detach();
}

bool ChatSessionStore::isNamed(const QString &key) const {
    const auto record = this->record(key);
    return record && !translatedDefaultTitle(AppLocale::en, record->about);
}

/// Includes the attachments of queued questions.
QSet<QString> ChatSessionStore::attachmentsThatWait(const QString &key) const {
    QSet<QString> ids;
    for (const ChatMessage &waiting : unanswered(key))
        ids += attachmentIdsOf(chatMessageToPlainJson(waiting, labels())["content"]);
    return ids;
}

Task<bool> ChatSessionStore::save(QString key, QList<ChatMessage> messages) {
    Json stored = storedMessages(messages, labels());
    const QSet<QString> attachments = attachmentsIn(stored) + attachmentsThatWait(key);
    const auto safe = edit(key, [&](ChatRecord &record) {
        record.messages = std::move(stored);
        record.about["updatedAt"] = now();
        return true;
    });
    files_.retainOnly(key, attachments).detach();
    co_return !safe || co_await *safe;
}

void ChatSessionStore::saveUnanswered(const QString &key, const QList<ChatMessage> &messages) {
    Json stored = Json::array();
    for (const ChatMessage &message : messages)
        stored.push_back(chatMessageToPlainJson(message, labels()));
    if (!closed_)
        storage_.saveExtraText("unanswered:" + key, stored.empty() ? QString() : jsonText(stored));
}

QList<ChatMessage> ChatSessionStore::unanswered(const QString &key) const {
    QList<ChatMessage> messages;
    const QString stored = storage_.extraText("unanswered:" + key);
    try {
        if (!stored.isEmpty())
            for (const Json &message : parseJson(stored)) readInto(messages, message);
    } catch (const JsonError &failure) {
        qWarning("The unfinished messages can't be read: %s", failure.what());
    }
    return messages;
}

/// One line for each file.
void ChatSessionStore::saveOriginals(const QString &key, const QHash<QString, QList<QUrl>> &files) {
    QStringList lines;
    for (const auto &[question, originals] : files.asKeyValueRange())
        for (const QUrl &file : originals)
            lines += question + ' ' + file.toString(QUrl::FullyEncoded);
    if (!closed_) storage_.saveExtraText("originals:" + key, lines.join('\n'));
}
QHash<QString, QList<QUrl>> ChatSessionStore::originals(const QString &key) const {
    QHash<QString, QList<QUrl>> files;
    for (const QString &line :
        storage_.extraText("originals:" + key).split('\n', Qt::SkipEmptyParts))
        files[line.section(' ', 0, 0)] += QUrl(line.section(' ', 1));
    return files;
}

void ChatSessionStore::saveDraft(const QString &key, const ChatDraft &draft) {
    if (closed_) return;
    storage_.saveExtraText("draft:" + key, draft.text);
    storage_.saveExtraText(
        "files:" + key, QUrl::toStringList(draft.files, QUrl::FullyEncoded).join('\n'));
    storage_.saveExtraText("conversation:" + key, draft.isEmpty() ? "" : draft.sessionKey);
}
ChatDraft ChatSessionStore::draft(const QString &key) const {
    const QString files = storage_.extraText("files:" + key);
    return {storage_.extraText("draft:" + key),
        QUrl::fromStringList(files.split('\n', Qt::SkipEmptyParts)),
        storage_.extraText("conversation:" + key)};
}

QSet<QString> ChatSessionStore::withUnsent() const {
    QSet<QString> keys;
    for (const QString &key : storage_.extraTexts("conversation:")) keys += draft(key).sessionKey;
    for (const QString &key : storage_.extraTexts("unanswered:"))
        for (const ChatMessage &message : unanswered(key))
            if (message.role == ChatRole::user) keys += key;
    return keys;
}

bool ChatSessionStore::hasUnsent() const {
    return !draft(tabDraftKey).isEmpty() ||
        std::ranges::any_of(withUnsent(), [this](const QString &key) { return hasSession(key); });
}

void ChatSessionStore::saveProposed(const QString &key, const Json &changes) {
    if (!closed_)
        storage_.saveExtraText(
            "proposed:" + key, changes.is_null() ? QString() : jsonText(changes));
}
Json ChatSessionStore::proposed(const QString &key) const {
    const QString stored = storage_.extraText("proposed:" + key);
    return stored.isEmpty() ? Json() : parseJson(stored);
}

static QString deletedProposal(const Session &session, const QString &question) {
    return "ai_chat_deleted_proposal:" + session.userId + ':' + question;
}
void ChatSessionStore::noteDeletedProposal(const QString &question) {
    session_.platform.preferences->setFlag(deletedProposal(session_, question), true).detach();
}
bool ChatSessionStore::isProposalDeleted(const QString &question) const {
    return session_.platform.preferences->flag(deletedProposal(session_, question));
}

void ChatSessionStore::renameSession(const QString &key, const QString &title) {
    edit(key, [&](ChatRecord &record) {
        record.about.update({{"title", encode(title)}, {"titleOrigin", "manual"},
            {"titleGenerationAttempted", true}, {"titleUpdatedAt", timeOfNewTitle(record.about)}});
        return true;
    });
}

QString ChatSessionStore::resolveLanguage(const QString &key, const QString &fallback) {
    QString language = fallback;
    edit(key, [&](ChatRecord &record) {
        Json &kept = record.about["responseLanguage"];
        if (kept.is_string()) language = decodeText(kept);
        return std::exchange(kept, encode(language)).is_null();
    });
    return language;
}

bool ChatSessionStore::reserveAutomaticTitle(const QString &key) {
    return edit(key, [](ChatRecord &record) {
        const bool granted = canGenerateTitle(record.about, false);
        if (granted) record.about["titleGenerationAttempted"] = true;
        return granted;
    }).has_value();
}

bool ChatSessionStore::completeAutomaticTitle(const QString &key, const QString &title) {
    return !title.trimmed().isEmpty() && edit(key, [&](ChatRecord &record) {
        const bool expected = canGenerateTitle(record.about, true);
        if (expected)
            record.about.update({{"title", encode(withQuizDate(record.about, title))},
                {"titleOrigin", "automatic"}, {"titleUpdatedAt", now()}});
        return expected;
    }).has_value();
}

Task<> ChatSessionStore::saveAttachments(QString key, QHash<QString, QByteArray> files) {
    if (!closed_) co_await files_.save(key, files);
}

std::optional<Json> ChatSessionStore::conversation(const ChatRecord &record) const {
    try {
        Json conversation = record.about;
        conversation["messages"] = storage_.messages(record);
        return conversation;
    } catch (const std::exception &failure) {
        qWarning("A conversation can't be read: %s", failure.what());
        return {};
    }
}

std::optional<QByteArray> ChatSessionStore::text(const ChatRecord &record) const {
    try {
        return jsonBytes(record.about).chopped(1) +
            ",\"messages\":" + storage_.text(record).toUtf8() + '}';
    } catch (const std::exception &failure) {
        qWarning("A conversation can't be read: %s", failure.what());
        return {};
    }
}

/// One by one, and parsed on another thread only: even destroying thousands of parsed
/// conversations would block the UI thread.
Task<bool> ChatSessionStore::merge(QList<QByteArray> copies) {
    const QStringList keys = co_await inBackground([copies] {
        QStringList keys;
        for (const QByteArray &copy : copies)
            keys += decodeText(checkedConversation(parseJson(copy))["sessionKey"]);
        return keys;
    });
    bool safe = true;
    for (qsizetype i = 0; i < copies.size(); ++i) safe &= co_await join(keys[i], copies[i]);
    if (!copies.isEmpty()) emit changed();
    co_return safe;
}

/// Merges again if the conversation has changed meanwhile. A reply that is being written would
/// overwrite the result.
Task<bool> ChatSessionStore::join(QString key, QByteArray copy) {
    for (;;) {
        const auto before = record(key);
        const auto here = before ? conversation(*before) : std::nullopt;
        const auto joined = co_await inBackground([=, labels = labels()] {
            const Json there = checkedConversation(parseJson(copy));
            ChatRecord record = before.value_or(ChatRecord());
            record.about = here ? mergedConversation(*here, there, labels) : there;
            record.messages = record.about["messages"];
            record.about.erase("messages");
            return record;
        });
        if (closed_) co_return true;
        auto &open = session_.service<OpenConversations>();
        if (open.isAnyBusy()) co_await open.idle();
        else if (record(key) == before) {
            files_.retainOnly(key, attachmentsIn(*joined.messages) + attachmentsThatWait(key))
                .detach();
            const auto safe = storage_.keep(joined);
            emit merged(key);
            co_return co_await safe;
        }
    }
}

Task<> ChatSessionStore::leave() {
    auto &preferences = *session_.platform.preferences;
    preferences.setFlag(leaving + session_.userId, true).detach();
    co_await preferences.setFlag(leavingKeyPrefix + session_.userId, true);
}

/// Deletes the texts first. If the disk is slow, the deletion of the files may finish after the
/// sign-out, or at the next sign-in.
Task<> ChatSessionStore::clear() {
    closed_ = true;
    co_await storage_.clear();
    session_.platform.preferences->remove(leavingKeyPrefix + session_.userId).detach();
    emit changed();
    co_await deleteFilesOf(session_.userId);
}

Task<> ChatSessionStore::deleteFilesOf(QString userId) {
    try {
        co_await files_.deleteAllOf(userId);
        co_await session_.platform.preferences->remove(leaving + userId);
    } catch (const std::exception &) {
        // The folder is unavailable: the next session retries it.
    }
}
