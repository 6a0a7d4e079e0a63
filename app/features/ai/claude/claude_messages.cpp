#include "claude_messages.h"
#include "domain/assistant/reading_annotations.h"
#include "features/ai/chat/tool_input.h"
#include <QRegularExpression>

Json textBlock(const QString &text) { return {{"type", "text"}, {"text", text.toStdString()}}; }

/// The ID of a tool call in a previous response, or empty.
static QString callIdOf(const Json &block) {
    return entryOf(block, "type") == "tool_use" && entryOf(block, "id").is_string()
        ? QString::fromStdString(block["id"])
        : QString();
}

ClaudeMessages::ClaudeMessages(const ChatTurnRequest &question) : question_(question) {
    if (const auto continuation = question.continued(AiProvider::claude))
        for (const Json &response : continuation->responses)
            for (const Json &block : response) addedCalls_ += callIdOf(block);
}

static Json base64Source(const QString &mimeType, const QByteArray &data) {
    return {
        {"type", "base64"}, {"media_type", mimeType.toStdString()}, {"data", data.toStdString()}};
}
static Json attachmentBlock(const AttachedImage &picture) {
    return {{"type", "image"}, {"source", base64Source(picture.mimeType, picture.data)}};
}
static Json attachmentBlock(const AttachedPdf &pdf) {
    return {{"type", "document"}, {"title", pdf.name.toStdString()},
        {"source", base64Source("application/pdf", pdf.data)}};
}
static Json attachmentBlock(const QString &text) { return textBlock(text); }

void ClaudeMessages::add(const ChatMessage &row) {
    if (row.role == ChatRole::user) {
        addQuestion(row);
    } else if (row.role == ChatRole::assistant && row.status != ChatMessageStatus::failed &&
        row.status != ChatMessageStatus::streaming) {
        const QString text = withoutGeneratedPronunciations(row.text()).trimmed();
        if (!text.isEmpty()) say("assistant", text.toStdString());
    } else if (row.role == ChatRole::tool) {
        addCalls(row);
    }
}

void ClaudeMessages::addQuestion(const ChatMessage &row) {
    const QString text = row.text();
    Json parts = Json::array();
    for (const auto &attachment : question_.attachmentsOf(row))
        parts += std::visit([](const auto &kind) { return attachmentBlock(kind); }, attachment);
    if (parts.empty()) parts = text.toStdString();
    else if (!text.trimmed().isEmpty()) parts += textBlock(text);
    if (!parts.empty() && parts != "") say("user", std::move(parts));
}

static Json resultBlock(const QString &callId, const ToolResultBlock *result) {
    Json block{{"type", "tool_result"}, {"tool_use_id", callId.toStdString()},
        {"content", toolResultJson(result).dump()}};
    if (result && result->error) block["is_error"] = true;
    return block;
}

void ClaudeMessages::addCalls(const ChatMessage &row) {
    // Anthropic rejects some IDs of other providers
    static const QRegularExpression foreign("[^A-Za-z0-9_-]");
    Json calls = Json::array(), results = Json::array();
    for (const ChatContentBlock &block : row.content) {
        const auto *result = std::get_if<ToolResultBlock>(&block);
        if (!result || result->args.is_null()) continue;
        const QString id =
            nonEmpty(QString(result->toolCallId).replace(foreign, "_")).value_or("call");
        if (addedCalls_.contains(id)) continue;
        addedCalls_ += id;
        calls += Json{{"type", "tool_use"}, {"id", id.toStdString()},
            {"name", result->toolName.value_or("").toStdString()}, {"input", result->args}};
        results += resultBlock(id, result);
    }
    if (calls.empty()) return;
    say("assistant", std::move(calls));
    say("user", std::move(results));
}

void ClaudeMessages::add(
    const ChatContinuation &continuation, const QList<ChatMessage> &rowsSince) {
    QList<ToolResultBlock> given;
    for (const ChatMessage &row : rowsSince)
        for (const ChatContentBlock &block : row.content)
            if (const auto *result = std::get_if<ToolResultBlock>(&block)) given += *result;
    for (const Json &response : continuation.responses) {
        Json blocks = Json::array(), results = Json::array();
        for (const Json &block : response) {
            const bool blank = block["type"] == "text" &&
                QString::fromStdString(block["text"]).trimmed().isEmpty();
            // Anthropic sends empty text blocks but rejects them in requests
            if (!blank) blocks += block;
            const QString id = callIdOf(block);
            if (id.isEmpty()) continue;
            const auto result = std::ranges::find(given, id, &ToolResultBlock::toolCallId);
            results += resultBlock(id, result == given.end() ? nullptr : &*result);
            if (result != given.end()) given.erase(result);
        }
        if (!blocks.empty()) say("assistant", std::move(blocks));
        if (!results.empty()) say("user", std::move(results));
    }
}

Json ClaudeMessages::mergedByRole(bool unfinished) const {
    const auto blocksOf = [](const Json &content) {
        return content.is_string() ? Json::array({{{"type", "text"}, {"text", content}}}) : content;
    };
    Json messages = Json::array();
    for (const Json &next : messages_) {
        if (messages.empty() && next["role"] == "assistant") continue;
        if (messages.empty() || messages.back()["role"] != next["role"]) {
            messages += next;
            continue;
        }
        Json together = blocksOf(messages.back()["content"]);
        for (const Json &block : blocksOf(next["content"])) together += block;
        messages.back()["content"] = std::move(together);
    }
    if (!unfinished && !messages.empty() && messages.back()["role"] == "assistant")
        messages.erase(messages.size() - 1);
    return messages;
}
