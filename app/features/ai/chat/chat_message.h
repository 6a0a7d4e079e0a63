#pragma once
#include "dictionary_evidence.h"
#include "features/ai/ai_models.h"
#include "web_source.h"
#include <variant>

enum class ChatRole { user, assistant, tool, system };
WIRE_NAMES(ChatRole, "user", "assistant", "tool", "system")

enum class ChatMessageStatus {
    streaming,
    complete,
    truncated,  // the reply reached its maximum length
    cancelled,  // stopped by the learner
    failed,     // see `errorCode`
};
WIRE_NAMES(ChatMessageStatus, "streaming", "complete", "truncated", "cancelled", "failed")

struct TextBlock {
    QString text;
    bool operator==(const TextBlock &) const = default;
};
/// An attached image.
struct ImageBlock {
    QString id;
    std::optional<QString> mimeType = {};
    bool operator==(const ImageBlock &) const = default;
};
/// Another attached file.
struct FileBlock {
    QString id;
    std::optional<QString> name = {}, mimeType = {};
    qint64 sizeBytes = 0;
    std::optional<int> pageCount = {};
    bool isPdf() const { return mimeType == "application/pdf"; }
    bool operator==(const FileBlock &) const = default;
};
/// A tool call with its result.
struct ToolResultBlock {
    std::optional<QString> toolName;
    QString toolCallId;
    Json result = {};  // null if empty, like `args`
    std::optional<QString> error = {};
    Json args = {};
    bool proposed = false;  // waits for confirmation
    bool operator==(const ToolResultBlock &) const = default;
};
using ChatContentBlock = std::variant<TextBlock, ImageBlock, FileBlock, ToolResultBlock>;
/// Empty if the block isn't an attachment.
QString attachmentId(const ChatContentBlock &block);

/// A message of a conversation.
struct ChatMessage {
    QString id;
    std::optional<QString> sessionId = {};  // the key of its conversation
    ChatRole role = ChatRole::user;
    QList<ChatContentBlock> content = {};
    ChatMessageStatus status = ChatMessageStatus::complete;
    std::optional<QString> errorCode = {}, errorMessage = {};
    DateTime createdAt = {};
    std::optional<AiProvider> engine = {};  // the provider that wrote a reply
    std::optional<QString> model = {};
    bool webSearch = false;
    QList<WebSource> webSources = {};
    QList<DictionaryEvidence> dictionaryEvidence = {};

    QString text() const;
    bool operator==(const ChatMessage &) const = default;
};

/// A conversation about a quiz can continue with further cards. A marker, a message with the role
/// `system`, contains the next word.
ChatMessage quizWordMarker(DateTime createdAt, QString id, QString sessionKey, QString term);
std::optional<QString> quizWordMarkerTerm(const ChatMessage &message);
/// Appends a marker. Replaces the last message if that is a marker too.
QList<ChatMessage> appendQuizWordMarker(QList<ChatMessage> messages, ChatMessage marker);
QList<ChatMessage> dropStackedQuizWordMarkers(const QList<ChatMessage> &messages);

/// Removes tool results older than the last two questions.
QList<ChatMessage> withoutOldToolRows(const QList<ChatMessage> &messages);
/// Messages with only tool calls are hidden.
bool isVisibleAssistantMessage(const ChatMessage &message);
/// Whether the text is only the generic error message, in any language.
bool isGenericAssistantFailure(const QString &text);
