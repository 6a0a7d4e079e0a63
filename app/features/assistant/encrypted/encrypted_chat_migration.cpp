/*
 * Moves encrypted conversations from the preferences into ChatSessionStore. migrate() takes the
 * learner's key from the keychain; open() walks the index and decrypts each title, messages() does
 * the same for the messages of one conversation, and the result is merged as JSON. What can't be
 * read is skipped piece by piece instead of stopping the rest. A flag for each learner is set only
 * after a successful merge, and clear() deletes the old entries only once that flag is set.
 */
#include "encrypted_chat_migration.h"
#include "core/json/codec.h"
#include "encrypted_text.h"
#include "features/assistant/archive/conversation_merge.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/turn_plan.h"
#include "native/secure_store.h"
#include "session.h"

// The index lists the conversations, and the messages of each are stored under the prefix followed
// by its session key. The oldest key isn't read here, only cleared.
static constexpr auto indexKey = "chat_sessions_index_v2",
                      conversationPrefix = "chat_session_v2:", oldestKey = "chat_session_v1";

// A missing entry, invalid JSON and JSON that isn't an array all give an empty array, so callers
// can loop over the result without checks.
static Json listIn(const Preferences &preferences, const QString &key) {
    try {
        const Json list = parseJson(preferences.text(key).value_or("[]"));
        return list.is_array() ? list : Json::array();
    } catch (const JsonError &) { return Json::array(); }
}

// The user ID is part of the flag, so one learner's finished migration doesn't count for another
// on the same device.
EncryptedChatMigration::EncryptedChatMigration(Session &session)
    : session_(session), done_("ai_chat_imported_v3:" + session.userId) {}

/// The same keychain entry may contain an API key, which is never Base64 of 32 bytes.
Task<QByteArray> EncryptedChatMigration::key() {
    const auto kept = co_await session_.platform.secrets->read("ck." + session_.userId);
    // Strict decoding matters, since Qt would otherwise skip invalid characters and could turn
    // other text into bytes.
    const auto decoded = QByteArray::fromBase64Encoding(
        kept.value_or("").toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    // An empty array means that there is no usable key. Any other length must not get through,
    // because openText() answers it with an exception that open() doesn't catch.
    co_return decoded &&decoded.decoded.size() == 32 ? decoded.decoded : QByteArray();
}

/// An interrupted migration is repeated: merging a conversation again changes nothing.
Task<> EncryptedChatMigration::migrate() {
    auto &preferences = *session_.platform.preferences;
    auto &store = session_.service<ChatSessionStore>();
    if (preferences.flag(done_) || listIn(preferences, indexKey).empty()) co_return;
    const QByteArray key = co_await this->key();
    // openText() rejects an empty key, so without one nothing is opened.
    const QList<QByteArray> conversations = key.isEmpty() ? QList<QByteArray>() : open(key);
    // The flag stays unset, so a later call tries again and clear() keeps the entries until then.
    if (conversations.isEmpty()) co_return;
    // Throwing before the flag is set leaves the old entries in place for another attempt.
    if (!co_await store.merge(conversations))
        throw PreferencesFailure("The migrated conversations can't be saved");
    co_await preferences.setFlag(done_, true);
}

/// Skips unreadable conversations.
QList<QByteArray> EncryptedChatMigration::open(const QByteArray &key) const {
    QList<QByteArray> all;
    for (const Json &entry : listIn(*session_.platform.preferences, indexKey)) {
        // The handlers are inside the loop so that a damaged entry costs only its own
        // conversation.
        try {
            const QString sessionKey = decodeText(entryOf(entry, "key"));
            // An origin other than the three known ones is stored as "legacy" below.
            const Json &origin = entryOf(entry, "titleOrigin");
            all += jsonBytes(checkedConversation({{"sessionKey", encode(sessionKey)},
                {"title", encode(openText(decodeText(entryOf(entry, "title")), key))},
                {"titleOrigin",
                    origin == "initial" || origin == "automatic" || origin == "manual"
                        ? origin
                        : Json("legacy")},
                {"titleGenerationAttempted", entryOf(entry, "titleGenerationAttempted") == true},
                {"scope", entryOf(entry, "scopeKind")},
                {"scopeEntityId",
                    encode(decode<std::optional<QString>>(entryOf(entry, "entityId")))},
                {"updatedAt", encode(DateTime(decodeTime(entryOf(entry, "updatedAt")).moment()))},
                {"responseLanguage", encode(replyLanguage(session_))},
                {"messages", messages(sessionKey, key)}}));
        } catch (const JsonError &) {
        } catch (const ChatCryptoError &) {}
    }
    return all;
}

Json EncryptedChatMigration::messages(const QString &sessionKey, const QByteArray &key) const {
    Json messages = Json::array();
    // A copy, since the decrypted fields are added to it: the blob holds the error message and the
    // content, while the other fields are in plain JSON.
    for (Json message : listIn(*session_.platform.preferences, conversationPrefix + sessionKey)) {
        try {
            const Json content = parseJson(openText(decodeText(entryOf(message, "blob")), key));
            message["errorMessage"] = entryOf(content, "errorMessage");
            message["content"] = Json::array();
            // Blocks of other types are left out, but the message itself stays.
            for (const Json &block : itemsOf(entryOf(content, "content")))
                if (const Json &type = entryOf(block, "type");
                    type == "text" || type == "toolResult")
                    message["content"].push_back(block);
            // Called only for its exception: an invalid message is skipped here, before it is
            // added.
            chatMessageFromPlainJson(message);
            messages.push_back(std::move(message));
        } catch (const JsonError &) {
        } catch (const ChatCryptoError &) {}
    }
    return messages;
}

/// Until they are migrated, they may be those of another learner, or not yet seen by this one. Once
/// an account is deleted, nobody has their key.
Task<> EncryptedChatMigration::clear() {
    auto &preferences = *session_.platform.preferences;
    if (!preferences.flag(done_)) co_return;
    co_await preferences.change({{indexKey, std::nullopt}, {oldestKey, std::nullopt}});
    // This doesn't depend on the index, so conversations left by an interrupted clear() are still
    // found by the next one.
    if (!preferences.keys(conversationPrefix).isEmpty())
        co_await preferences.purge(conversationPrefix);
}
