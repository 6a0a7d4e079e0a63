#pragma once
#include "chat_message.h"

/// What the model may call.
struct ChatToolDef {
    QString name, description;
    Json parameters;     // a JSON schema
    bool write = false;  // proposes a change, which waits for the learner's yes
};

// What an attachment holds. Pictures and PDFs as Base64.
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

/// What the provider wants back, unchanged, when the answer to the same question goes on.
struct ChatContinuation {
    AiProvider from;
    QString userMessageId;
    QList<Json> responses = {};  // what each earlier response held: a list of items
    ChatContinuation followedBy(Json response) const {
        return {.from = from,
            .userMessageId = userMessageId,
            .responses = responses + QList{std::move(response)}};
    }
};

/// One request to a model. A question takes several when the model looks things up.
struct ChatTurnRequest {
    QString systemPrompt;
    QString scopeBlock = {};  // tells what the conversation is about
    QList<ChatToolDef> tools = {};
    QList<ChatMessage> messages = {};
    // of the reply before, for the same question
    std::optional<ChatContinuation> continuation = {};
    bool toolsAllowed = true;
    bool webSearch = false;  // of the provider, in place of the tools
    QHash<QString, AttachmentContent> attachments = {};
    // one more instruction, for this request only
    std::optional<QString> note = {};
    std::optional<int> maxOutputTokens = {};
    QString effort = "high";

    bool searchesWeb() const { return webSearch && toolsAllowed; }
    /// The row that is being answered. Nothing when nobody has asked.
    std::optional<QString> questionId() const;
    /// The continuation, unless it belongs to another provider or question.
    std::optional<ChatContinuation> continued(AiProvider by) const;
    /// What a question brings along besides its text. Files of text, and notes on what is lost, are
    /// texts too.
    QList<std::variant<AttachedImage, AttachedPdf, QString>> attachmentsOf(
        const ChatMessage &question) const;
};

struct ToolCall {
    QString id, name;
    Json input = {};  // null when it could not be read
    bool readable() const { return input.is_object(); }
    bool operator==(const ToolCall &) const = default;
};

enum class ChatFinishReason { stop, length, toolCall };

/// What the provider counted, as far as it told.
struct ChatUsage {
    std::optional<qint64> inputTokens = {}, outputTokens = {}, cachedInputTokens = {},
                          cacheWriteInputTokens = {}, reasoningOutputTokens = {};
    bool operator==(const ChatUsage &) const = default;
};

/// Why there is no whole reply. Kept by these names.
enum class InferFailure {
    contextOverflow,
    keyMissing,
    authRejected,
    permissionDenied,  // the key may not use this model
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
};
WIRE_NAMES(InferFailure, "contextOverflow", "keyMissing", "authRejected", "permissionDenied",
    "regionUnsupported", "modelUnavailable", "quotaExhausted", "rateLimited", "overloaded",
    "network", "timeout", "contentFiltered", "badRequest", "attachmentRejected", "engineFailed")

struct InferError {
    QString code;  // for the log, as "claude.rate_limited"
    InferFailure failure;
    bool operator==(const InferError &) const = default;
};

/// What came of one request.
struct ChatReply {
    QString text = {};
    QList<ToolCall> calls = {};
    std::optional<InferError> error = {};  // ended it; the text is what came until then
    ChatFinishReason finishReason = ChatFinishReason::stop;
    // the provider's search goes on with the next request
    bool paused = false;
    QList<WebSource> webSources = {};
    ChatUsage usage = {};
    std::optional<ChatContinuation> continuation = {};
};
