#include "stored_message.h"
#include "assistant_texts.h"
#include "core/json/codec.h"

namespace {

constexpr qsizetype mostEvidence = 4, mostExamples = 2;

bool bearsEvidence(ChatRole role, std::optional<ChatMessageStatus> status) {
    return role == ChatRole::assistant &&
        (status == ChatMessageStatus::complete || status == ChatMessageStatus::truncated);
}

struct BlockWriter {
    const AttachmentLabels &labels;

    Json operator()(const TextBlock &block) const {
        return {{"type", "text"}, {"text", encode(block.text)}};
    }
    Json operator()(const ImageBlock &block) const {
        return {{"type", "text"}, {"text", encode(labels.image)},
            {"attachment",
                {{"kind", "image"}, {"id", encode(block.id)},
                    {"mimeType", encode(block.mimeType)}}}};
    }
    Json operator()(const FileBlock &block) const {
        Json attachment{{"kind", "file"}, {"id", encode(block.id)}, {"name", encode(block.name)},
            {"mimeType", encode(block.mimeType)}, {"sizeBytes", block.sizeBytes}};
        if (block.pageCount) attachment["pageCount"] = *block.pageCount;
        return {{"type", "text"}, {"text", encode(labels.file)}, {"attachment", attachment}};
    }
    Json operator()(const ToolResultBlock &block) const {
        Json json{{"type", "toolResult"}, {"toolName", encode(block.toolName)},
            {"toolCallId", encode(block.toolCallId)}, {"result", block.result},
            {"error", encode(block.error)}};
        if (!block.args.is_null()) json["args"] = block.args;
        if (block.proposed) json["proposed"] = true;
        return json;
    }
};

Json writeEvidence(const DictionaryEvidence &evidence) {
    Json json{{"dictionaryEntryId", encode(evidence.dictionaryEntryId)},
        {"term", encode(evidence.term)}, {"reading", encode(evidence.reading)}};
    if (evidence.meaning) json["meaning"] = encode(evidence.meaning);
    if (evidence.fromSavedWord) json["fromSavedWord"] = true;
    if (!evidence.examples.isEmpty())
        json["examples"] =
            encode(evidence.examples.first(std::min(evidence.examples.size(), mostExamples)));
    return json;
}

/// Missing, null and empty text are equivalent.
std::optional<QString> textIn(const Json &object, const char *key) {
    const auto found = object.find(key);
    return found != object.end() && found->is_string() ? std::optional(decodeText(*found))
                                                       : std::nullopt;
}

std::optional<ChatContentBlock> readAttachment(const Json &json) {
    if (!json.is_object()) return {};
    Entries entries(json);
    const QString id = textIn(json, "id").value_or("");
    const auto kind = textIn(json, "kind");
    if (id.isEmpty()) return {};
    if (kind == "image")
        return ImageBlock{.id = id,
            .mimeType = decode<std::optional<QString>>(entries["mimeType"]).value_or("image/jpeg")};
    const auto name = textIn(json, "name"), mimeType = textIn(json, "mimeType");
    const Json size = entries["sizeBytes"];
    if (kind != "file" || !name || !mimeType || !size.is_number_integer()) return {};
    return FileBlock{.id = id,
        .name = name,
        .mimeType = mimeType,
        .sizeBytes = size.get<qint64>(),
        .pageCount = decode<std::optional<int>>(entries["pageCount"])};
}

ChatContentBlock readBlock(const Json &json) {
    Entries entries(json);
    const auto text = [&](const char *key) { return decode<std::optional<QString>>(entries[key]); };
    const Json type = entries["type"];
    if (type == "text") {
        if (const auto attachment = readAttachment(entries["attachment"])) return *attachment;
        return TextBlock{text("text").value_or("")};
    }
    if (type != "toolResult") throw JsonFormatError("Unsupported message content");
    const Json args = entries["args"];
    return ToolResultBlock{.toolName = text("toolName").value_or(""),
        .toolCallId = text("toolCallId").value_or(""),
        .result = entries["result"],
        .error = text("error"),
        .args = args.is_object() ? args : Json(),
        .proposed = entries["proposed"] == true};
}

QList<WordExampleResponse> readExamples(const Json &json, const QString &entryId) {
    QList<WordExampleResponse> examples;
    for (const Json &item : json.is_array() ? json : Json::array()) {
        if (examples.size() == mostExamples) break;
        try {
            const auto example = decode<WordExampleResponse>(item);
            const bool new_ =
                std::ranges::find(examples, example.id, &WordExampleResponse::id) == examples.end();
            if (new_ && example.dictionaryEntryId == entryId && !example.id.isEmpty() &&
                !example.sentenceJa.trimmed().isEmpty())
                examples += example;
        } catch (const JsonError &) {}
    }
    return examples;
}

QList<DictionaryEvidence> readEvidence(const Json &json) {
    QList<DictionaryEvidence> all;
    for (const Json &item : json.is_array() ? json : Json::array()) {
        if (all.size() == mostEvidence) break;
        if (!item.is_object()) continue;
        DictionaryEvidence one;
        one.dictionaryEntryId = textIn(item, "dictionaryEntryId").value_or("");
        one.term = textIn(item, "term").value_or("");
        one.reading = textIn(item, "reading").value_or("");
        one.fromSavedWord = item.value("fromSavedWord", Json()) == true;
        if (!one.fromSavedWord) one.meaning = textIn(item, "meaning");
        one.examples = readExamples(item.value("examples", Json()), one.dictionaryEntryId);
        const bool known = std::ranges::find(all, one.dictionaryEntryId,
                               &DictionaryEvidence::dictionaryEntryId) != all.end();
        if (!known && !one.dictionaryEntryId.isEmpty() && !one.term.trimmed().isEmpty()) all += one;
    }
    return all;
}

template <class E>
E required(const Json &name) {
    const auto member = enumFromName<E>(name);
    if (!member) throw JsonFormatError("an unknown name");
    return *member;
}

}  // namespace

AttachmentLabels attachmentLabelsIn(AppLocale language) {
    AssistantTexts texts;
    texts.locale = language;
    return {.image = texts.attachmentImage(), .file = texts.attachmentFile()};
}

QString withTranslatedLabel(const QString &text, const AttachmentLabels &labels) {
    static const QList all{attachmentLabelsIn(AppLocale::ko), attachmentLabelsIn(AppLocale::en)};
    for (const AttachmentLabels &known : all) {
        if (text == known.image) return labels.image;
        if (text == known.file) return labels.file;
    }
    return text;
}

bool isAttachmentLabel(const ChatContentBlock &block) {
    const auto *written = std::get_if<TextBlock>(&block);
    return written && withTranslatedLabel(written->text, {}).isEmpty();
}

QList<ChatMessage> fromFirstQuestion(const QList<ChatMessage> &messages) {
    auto first = std::ranges::find(messages, ChatRole::user, &ChatMessage::role);
    if (first != messages.end() && first != messages.begin() && quizWordMarkerTerm(*(first - 1)))
        --first;
    return {first, messages.end()};
}

Json storedMessages(const QList<ChatMessage> &messages, const AttachmentLabels &labels) {
    Json stored = Json::array();
    for (const ChatMessage &message : fromFirstQuestion(withoutOldToolRows(messages)))
        stored.push_back(chatMessageToPlainJson(message, labels));
    return stored;
}

Json chatMessageToPlainJson(
    const ChatMessage &message, const AttachmentLabels &labels, bool includeLocalMetadata) {
    Json content = Json::array();
    for (const ChatContentBlock &block : message.content)
        content.push_back(std::visit(BlockWriter{labels}, block));
    const auto status = message.status == ChatMessageStatus::streaming
        ? ChatMessageStatus::cancelled
        : message.status;
    Json json{{"id", encode(message.id)}, {"sessionId", encode(message.sessionId)},
        {"role", encode(message.role)}, {"content", std::move(content)}, {"status", encode(status)},
        {"createdAt", encode(DateTime(message.createdAt.moment()))},
        {"errorCode", encode(message.errorCode)}, {"errorMessage", encode(message.errorMessage)}};
    if (message.engine) json["engine"] = encode(*message.engine);
    if (message.model) json["model"] = encode(*message.model);
    if (!includeLocalMetadata) return json;
    if (message.webSearch) json["webSearch"] = true;
    for (const WebSource &source : message.webSources)
        json["webSources"].push_back(source.toJson());
    if (bearsEvidence(message.role, status))
        for (const DictionaryEvidence &evidence : message.dictionaryEvidence.first(
                 std::min(message.dictionaryEvidence.size(), mostEvidence)))
            json["dictionaryEvidence"].push_back(writeEvidence(evidence));
    return json;
}

ChatMessage chatMessageFromPlainJson(const Json &json) {
    Entries entries(json);
    ChatMessage message{.id = decodeText(entries["id"]),
        .sessionId = decodeText(entries["sessionId"]),
        .role = required<ChatRole>(entries["role"])};
    for (const Json &block : itemsOf(entries["content"])) message.content += readBlock(block);
    const auto status = required<ChatMessageStatus>(entries["status"]);
    message.status = status == ChatMessageStatus::streaming ? ChatMessageStatus::cancelled : status;
    message.createdAt = decodeTime(entries["createdAt"]);
    // deterministic, so that it is the same on all devices
    if (message.id.isEmpty())
        message.id = wireName(message.role) + '@' + decodeText(entries["createdAt"]);
    message.errorCode = decode<std::optional<QString>>(entries["errorCode"]);
    message.errorMessage = decode<std::optional<QString>>(entries["errorMessage"]);
    message.engine = enumFromName<AiProvider>(entries["engine"]);
    message.model = textIn(json, "model");
    message.webSearch = entries["webSearch"] == true;
    if (const Json &sources = entries["webSources"]; sources.is_array())
        message.webSources = WebSource::parse({sources.begin(), sources.end()});
    if (bearsEvidence(message.role, status))
        message.dictionaryEvidence = readEvidence(entries["dictionaryEvidence"]);
    return message;
}

void sanitizeChatBackup(Json &backup, const AttachmentLabels &labels) {
    const auto objectsIn = [](Json &parent, const char *key) {
        std::vector<Json *> objects;
        if (const auto list = parent.find(key); list != parent.end() && list->is_array())
            for (Json &each : *list)
                if (each.is_object()) objects.push_back(&each);
        return objects;
    };
    for (Json *session : objectsIn(backup, "sessions")) {
        for (Json *message : objectsIn(*session, "messages")) {
            for (const char *local : {"webSearch", "webSources", "dictionaryEvidence"})
                message->erase(local);
            for (Json *block : objectsIn(*message, "content")) {
                const Json attachment = block->value("attachment", Json());
                block->erase("attachment");
                if (attachment.is_object())
                    (*block)["text"] = encode(
                        attachment.value("kind", Json()) == "image" ? labels.image : labels.file);
            }
        }
    }
}

QSet<QString> attachmentIdsOf(const Json &content) {
    QSet<QString> ids;
    for (const Json &block : content)
        if (block.is_object() && block.contains("attachment") && block["attachment"].is_object())
            if (const auto id = textIn(block["attachment"], "id")) ids += *id;
    return ids;
}
