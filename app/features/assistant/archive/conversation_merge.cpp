#include "conversation_merge.h"
#include "core/json/codec.h"
#include "domain/assistant/chat_scope.h"
#include <QHash>

namespace {

/// A question and the messages up to the next one.
using Turn = QList<ChatMessage>;

QList<Turn> turnsOf(const Json &conversation) {
    QList<Turn> turns;
    for (const Json &message : conversation.at("messages")) {
        const ChatMessage row = chatMessageFromPlainJson(message);
        if (row.role == ChatRole::user) turns.emplaceBack();
        if (!turns.isEmpty()) turns.last() += row;
    }
    return turns;
}

Moment writtenAt(const ChatMessage &row) { return row.createdAt.moment(); }

QByteArray formOf(const Turn &turn) {
    Json messages = Json::array();
    for (const ChatMessage &row : turn) messages.push_back(chatMessageToPlainJson(row, {}, false));
    return canonicalForm(Json{{"messages", std::move(messages)}});
}

/// Prefers the later copy of a turn, then one with a reply, then the longer one, then a
/// deterministic choice that is the same on all devices.
bool isReplacedBy(const Turn &kept, const Turn &offered) {
    if (kept == offered) return false;
    const auto standing = [](const Turn &turn) {
        const bool answered = std::ranges::any_of(turn, [](const ChatMessage &row) {
            return row.role == ChatRole::assistant && row.status == ChatMessageStatus::complete;
        });
        qsizetype length = 0;
        for (const ChatMessage &row : turn) length += row.text().size();
        return std::tuple(
            std::ranges::max(turn, {}, writtenAt).createdAt.moment(), answered, length);
    };
    const auto before = standing(kept), now = standing(offered);
    return before == now ? formOf(kept) < formOf(offered) : before < now;
}

/// Precedence of titles: chosen by the learner before generated ones, then later before earlier
/// ones.
auto titlePrecedence(const Json &conversation) {
    const Json origin = conversation.value("titleOrigin", Json());
    const int rank = origin == "manual" ? 3
        : origin == "automatic"         ? 2
        : origin == "initial"           ? 0
                                        : 1;
    const Json &time = entryOf(conversation, "titleUpdatedAt");
    return std::tuple(rank,
        decodeTime(time.is_string() ? time : entryOf(conversation, "updatedAt")).moment(),
        decodeText(entryOf(conversation, "title")));
}

bool hasDetails(const ChatMessage &row) {
    const auto isAttachment = [](const ChatContentBlock &block) {
        return std::holds_alternative<ImageBlock>(block) ||
            std::holds_alternative<FileBlock>(block);
    };
    return row.webSearch || !row.webSources.isEmpty() || !row.dictionaryEvidence.isEmpty() ||
        std::ranges::any_of(row.content, isAttachment);
}

/// The marker before the first question exists only on this device.
QList<ChatMessage> quizWordBefore(const Json &here, const QList<Turn> &turns) {
    const Json &messages = here.at("messages");
    if (messages.size() < 2 || turns.isEmpty()) return {};
    const ChatMessage first = chatMessageFromPlainJson(messages[0]);
    const bool stillFirst = entryOf(messages[1], "id") == encode(turns[0][0].id);
    return first.role == ChatRole::system && stillFirst ? QList{first} : QList<ChatMessage>();
}

/// Removes differences between devices in labels and local files.
void unifyAttachment(Json &block) {
    static const AttachmentLabels english = attachmentLabelsIn(AppLocale::en);
    if (const Json &text = entryOf(block, "text"); text.is_string())
        block["text"] = encode(withTranslatedLabel(decodeText(text), english));
}

}  // namespace

Json checkedConversation(Json conversation) {
    const auto is = [&](const char *key, auto fits) {
        return entryOf(conversation, key).is_string() &&
            fits(decodeText(entryOf(conversation, key)));
    };
    const bool valid =
        is("sessionKey", [](const QString &key) { return !key.isEmpty() && key.size() <= 128; }) &&
        is("title", [](const QString &) { return true; }) &&
        is("responseLanguage", [](const QString &language) {
            return QStringList{"ko", "en", "ja"}.contains(language);
        });
    if (!valid || !enumFromName<ChatScopeKind>(entryOf(conversation, "scope")))
        throw JsonFormatError("Invalid conversation");
    decodeTime(entryOf(conversation, "updatedAt"));
    Json messages = Json::array();
    for (Json message : itemsOf(entryOf(conversation, "messages"))) {
        if (message.is_object()) message.erase("dictionaryEvidence");
        messages.push_back(chatMessageToPlainJson(
            chatMessageFromPlainJson(message), attachmentLabelsIn(AppLocale::en)));
    }
    conversation["messages"] = std::move(messages);
    return conversation;
}

Json mergedConversation(const Json &here, const Json &there, const AttachmentLabels &labels) {
    std::map<QString, Turn> turns;  // by question ID
    QHash<QString, ChatMessage> detailed;
    for (const Turn &turn : turnsOf(here)) {
        turns[turn[0].id] = turn;
        for (const ChatMessage &row : turn)
            if (hasDetails(row)) detailed[row.id] = row;
    }
    for (const Turn &turn : turnsOf(there)) {
        const auto [kept, isNew] = turns.try_emplace(turn[0].id, turn);
        if (!isNew && isReplacedBy(kept->second, turn)) kept->second = turn;
    }
    QList<Turn> inOrder;
    for (const auto &[id, turn] : turns) inOrder += turn;
    std::ranges::sort(
        inOrder, {}, [](const Turn &turn) { return std::pair(writtenAt(turn[0]), turn[0].id); });

    QList<ChatMessage> rows = quizWordBefore(here, inOrder);
    for (const Turn &turn : std::as_const(inOrder))
        for (const ChatMessage &row : turn) {
            const auto local = detailed.find(row.id);
            rows += local != detailed.end() && formOf({*local}) == formOf({row}) ? *local : row;
        }

    const bool changedThere =
        decodeTime(there.at("updatedAt")).moment() > decodeTime(here.at("updatedAt")).moment();
    Json merged = changedThere ? there : here;
    const Json &titled = titlePrecedence(there) > titlePrecedence(here) ? there : here;
    for (const char *key : {"title", "titleOrigin", "titleGenerationAttempted", "titleUpdatedAt"})
        if (titled.contains(key)) merged[key] = titled[key];
    const Json &language = entryOf(here, "responseLanguage");
    merged["responseLanguage"] = language.is_null() ? entryOf(there, "responseLanguage") : language;
    merged["messages"] = storedMessages(rows, labels);
    return merged;
}

QByteArray canonicalForm(Json conversation) {
    for (const char *own : {"responseLanguage", "titleGenerationAttempted"})
        conversation.erase(own);
    Json backup{{"sessions", Json::array({std::move(conversation)})}};
    sanitizeChatBackup(backup, attachmentLabelsIn(AppLocale::en));
    for (Json &message : backup["sessions"][0]["messages"])
        for (Json &block : message["content"]) unifyAttachment(block);
    return jsonText(Json(nlohmann::json(backup)));  // converted for sorted keys
}
