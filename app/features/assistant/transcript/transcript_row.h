#pragma once
#include "chat_message.h"

class ChatSessionStore;

/// What stands in a row of the transcript.
namespace TranscriptRowKind {
Q_NAMESPACE
QML_ELEMENT
enum Value { Question, Reply, WordMarker, Changes, Waiting };
Q_ENUM_NS(Value)
}  // namespace TranscriptRowKind

/// How far a reply has come.
namespace ReplyStatus {
Q_NAMESPACE
QML_ELEMENT
enum Value { Streaming, Complete, Truncated, Cancelled, Failed };
Q_ENUM_NS(Value)
}  // namespace ReplyStatus

/// A photo or a file that was sent.
struct SentAttachment {
    VALUE(SentAttachment)
    QML_VALUE_TYPE(sentAttachment)
    FIELD(QString, id);
    FIELD(QString, name);  // of a file
    FIELD(QString, mimeType);
    // the address of the picture on this device; the file may be gone
    FIELD(QString, source);
};

struct TranscriptRow {
    VALUE(TranscriptRow)
    QML_VALUE_TYPE(transcriptRow)
    FIELD(QString, id);
    FIELD(int, kind) = TranscriptRowKind::Question;
    FIELD(QString, text);  // also the word of a marker
    // of the message: a very long one stands in several rows, and only the last has this
    FIELD(QString, whole);
    FIELD(QString, question);  // the one that a reply answers
    FIELD(QList<SentAttachment>, attachments);
    FIELD(int, status) = ReplyStatus::Complete;
    // of a reply that failed, see `parseAssistantErrorCode`
    FIELD(QString, errorCode);
    FIELD(QString, engine);  // "openai", "claude", or empty
    FIELD(QString, model);
    FIELD(bool, webSearch) = false;
    FIELD(QList<WebSource>, webSources);
    FIELD(QList<DictionaryEvidence>, dictionaryEvidence);
};

/// A very long message has several rows, so that each is laid out in a moment.
QList<TranscriptRow> rowsOf(const ChatMessage &message, const ChatSessionStore &store);
/// What the learner sees of a conversation. What the model was told stays between the two.
QList<TranscriptRow> transcriptOf(
    const QList<ChatMessage> &messages, const ChatSessionStore &store);
