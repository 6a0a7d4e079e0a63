#pragma once
#include "features/ai/chat/chat_message.h"

class ChatSessionStore;

/// Type of a row in the transcript.
namespace TranscriptRowKind {
Q_NAMESPACE
QML_ELEMENT
enum Value { Question, Reply, WordMarker, Changes, ChangesAbove, Waiting };
Q_ENUM_NS(Value)
}  // namespace TranscriptRowKind

/// Status of a reply.
namespace ReplyStatus {
Q_NAMESPACE
QML_ELEMENT
enum Value { Streaming, Complete, Truncated, Cancelled, Failed };
Q_ENUM_NS(Value)
}  // namespace ReplyStatus

/// A sent attachment.
struct SentAttachment {
    VALUE(SentAttachment)
    QML_VALUE_TYPE(sentAttachment)
    FIELD(QString, id);
    FIELD(QString, name);  // only for files
    FIELD(QString, mimeType);
    // local URL; the file may be missing
    FIELD(QString, source);
};

struct TranscriptRow {
    VALUE(TranscriptRow)
    QML_VALUE_TYPE(transcriptRow)
    FIELD(QString, id);
    FIELD(QString, message);  // the ID of the whole message
    FIELD(int, kind) = TranscriptRowKind::Question;
    FIELD(bool, held) = false;  // waits until the learner sends it
    FIELD(QString, text);       // or the word of a marker
    // text of the whole message; only in the last row if it is split
    FIELD(QString, whole);
    FIELD(QString, question);  // the words of the question, or of the one that it answers
    FIELD(QList<SentAttachment>, attachments);
    FIELD(int, status) = ReplyStatus::Complete;
    // see `parseAssistantErrorCode`
    FIELD(QString, errorCode);
    FIELD(QString, engine);  // "openai", "claude", or empty
    FIELD(QString, model);
    FIELD(bool, proposed) = false;  // it comes with changes to confirm, also if it is incomplete
    FIELD(bool, webSearch) = false;
    FIELD(QList<WebSource>, webSources);
    FIELD(QList<DictionaryEvidence>, dictionaryEvidence);
};

/// Splits a very long message into several rows, to keep their layout fast.
QList<TranscriptRow> rowsOf(const ChatMessage &message, const ChatSessionStore &store);
/// The visible messages, without tool calls.
QList<TranscriptRow> transcriptOf(
    const QList<ChatMessage> &messages, const ChatSessionStore &store);
