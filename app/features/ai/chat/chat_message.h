#pragma once
#include "ai_models.h"
#include "dictionary_evidence.h"
#include "web_source.h"
#include <variant>

enum class ChatRole { user, assistant, tool, system };
WIRE_NAMES(ChatRole, "user", "assistant", "tool", "system")

enum class ChatMessageStatus {
    streaming,
    complete,
    truncated,  // the reply reached its largest length
    cancelled,  // stopped before its end
    failed,     // `errorCode` says why
};
WIRE_NAMES(ChatMessageStatus, "streaming", "complete", "truncated", "cancelled", "failed")

struct TextBlock {
    QString text;
    bool operator==(const TextBlock &) const = default;
};
/// A picture among the attachments.
struct ImageBlock {
    QString id;
    std::optional<QString> mimeType = {};
    bool operator==(const ImageBlock &) const = default;
};
/// Another file among the attachments.
struct FileBlock {
    QString id;
    std::optional<QString> name = {}, mimeType = {};
    qint64 sizeBytes = 0;
    std::optional<int> pageCount = {};
    bool isPdf() const { return mimeType == "application/pdf"; }
    bool operator==(const FileBlock &) const = default;
};
/// A call of the model, and what it was told.
struct ToolResultBlock {
    std::optional<QString> toolName;
    QString toolCallId;
    Json result = {};  // null for nothing, as `args`
    std::optional<QString> error = {};
    Json args = {};
    bool proposed = false;  // waits for the learner's yes
    bool operator==(const ToolResultBlock &) const = default;
};
using ChatContentBlock = std::variant<TextBlock, ImageBlock, FileBlock, ToolResultBlock>;
/// Empty for blocks that are no attachment.
QString attachmentId(const ChatContentBlock &block);

/// One row of a conversation.
struct ChatMessage {
    QString id;
    std::optional<QString> sessionId = {};  // the key of its conversation
    ChatRole role = ChatRole::user;
    QList<ChatContentBlock> content = {};
    ChatMessageStatus status = ChatMessageStatus::complete;
    std::optional<QString> errorCode = {}, errorMessage = {};
    DateTime createdAt = {};
    std::optional<AiProvider> engine = {};  // who wrote a reply
    std::optional<QString> model = {};
    bool webSearch = false;
    QList<WebSource> webSources = {};
    QList<DictionaryEvidence> dictionaryEvidence = {};

    QString text() const;
    bool operator==(const ChatMessage &) const = default;
};

/// A conversation about a quiz goes from card to card. A marker, a row of the role `system`, tells
/// the word of the next one.
ChatMessage quizWordMarker(DateTime createdAt, QString id, QString sessionKey, QString term);
std::optional<QString> quizWordMarkerTerm(const ChatMessage &message);
/// Adds a marker. One that nothing follows gives way to it.
QList<ChatMessage> appendQuizWordMarker(QList<ChatMessage> messages, ChatMessage marker);
QList<ChatMessage> dropStackedQuizWordMarkers(const QList<ChatMessage> &messages);

/// Keeps what was looked up for the last two questions only.
QList<ChatMessage> withoutOldToolRows(const QList<ChatMessage> &messages);
/// Replies that only called tools have no text to show.
bool isVisibleAssistantMessage(const ChatMessage &message);
/// Whether a failed reply holds nothing but the sentence that it failed, in whatever language.
bool isGenericAssistantFailure(const QString &text);
