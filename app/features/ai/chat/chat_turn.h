#pragma once
#include "chat_message.h"

/// A tool that the model can call.
struct ChatToolDef {
    QString name, description;
    Json parameters;     // JSON schema
    bool write = false;  // proposes a change, which needs confirmation
};

// Content of an attachment. Images and PDFs are Base64.
struct AttachedImage {
    QString mimeType;
    QByteArray data;
};
struct AttachedPdf {
    QString name;
    QByteArray data;
};
struct AttachedText {
    QString name, text;
    QString rendered() const { return "파일: " + name + "\n" + text; }
};
using AttachmentContent = std::variant<AttachedImage, AttachedPdf, AttachedText>;

/// Data that the provider needs for continuing the reply to the same question. Must be returned
/// unchanged.
struct ChatContinuation {
    AiProvider from;
    QString userMessageId;
    QList<Json> responses = {};  // the output items of each previous response
    ChatContinuation followedBy(Json response) const {
        return {.from = from,
            .userMessageId = userMessageId,
            .responses = responses + QList{std::move(response)}};
    }
};

/// A request to a model. Answering a question takes several if the model calls tools.
struct ChatTurnRequest {
    QString systemPrompt;
    QString scopeBlock = {};  // the subject of the conversation
    QList<ChatToolDef> tools = {};
    QList<ChatMessage> messages = {};
    // of the previous response to the same question
    std::optional<ChatContinuation> continuation = {};
    bool toolsAllowed = true;
    bool webSearch = false;  // uses the provider's web search instead of our tools
    QHash<QString, AttachmentContent> attachments = {};
    // an additional instruction for this request
    std::optional<QString> note = {};
    std::optional<int> maxOutputTokens = {};
    QString effort = "high";

    bool searchesWeb() const { return webSearch && toolsAllowed; }
    /// The ID of the message to answer, or nothing if there is none.
    std::optional<QString> questionId() const;
    /// The continuation, if it belongs to this provider and question.
    std::optional<ChatContinuation> continued(AiProvider by) const;
    /// The attachments of a question. Text files, and notes about missing attachments, are strings.
    QList<std::variant<AttachedImage, AttachedPdf, QString>> attachmentsOf(
        const ChatMessage &question) const;
};

struct ToolCall {
    QString id, name;
    Json input = {};  // null if it could not be parsed
    bool readable() const { return input.is_object(); }
    bool operator==(const ToolCall &) const = default;
};

enum class ChatFinishReason { stop, length, toolCall };

/// Token counts, as far as the provider reports them.
struct ChatUsage {
    std::optional<qint64> inputTokens = {}, outputTokens = {}, cachedInputTokens = {},
                          cacheWriteInputTokens = {}, reasoningOutputTokens = {};
    bool operator==(const ChatUsage &) const = default;
};

/// Why a reply failed. Stored under these names.
enum class InferFailure {
    contextOverflow,
    keyMissing,
    authRejected,
    permissionDenied,  // the API key has no access to this model
    regionUnsupported,
    modelUnavailable,
    quotaExhausted,
    rateLimited,
    overloaded,
    network,
    timeout,
    contentFiltered,
    badRequest,
    attachmentRejected,
    engineFailed,
    serverUnreachable,  // ours, so that the question was never sent to the model
};
WIRE_NAMES(InferFailure, "contextOverflow", "keyMissing", "authRejected", "permissionDenied",
    "regionUnsupported", "modelUnavailable", "quotaExhausted", "rateLimited", "overloaded",
    "network", "timeout", "contentFiltered", "badRequest", "attachmentRejected", "engineFailed",
    "serverUnreachable")

struct InferError {
    QString code;  // for the log, such as "claude.rate_limited"
    InferFailure failure;
    bool operator==(const InferError &) const = default;
};

/// The response to a request.
struct ChatReply {
    QString text = {};
    QList<ToolCall> calls = {};
    std::optional<InferError> error = {};  // the text is incomplete if there is one
    ChatFinishReason finishReason = ChatFinishReason::stop;
    // the provider continues its web search with the next request
    bool paused = false;
    QList<WebSource> webSources = {};
    ChatUsage usage = {};
    std::optional<ChatContinuation> continuation = {};
};
