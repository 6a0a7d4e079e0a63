#pragma once
#include "chat_message.h"
#include "domain/assistant/chat_scope.h"

/// What stands in a row of the transcript.
namespace TranscriptRowKind {
Q_NAMESPACE
QML_ELEMENT
enum Value { Question, Reply, WordMarker, Changes, Waiting };
Q_ENUM_NS(Value)
}

/// How far a reply has come.
namespace ReplyStatus {
Q_NAMESPACE
QML_ELEMENT
enum Value { Streaming, Complete, Truncated, Cancelled, Failed };
Q_ENUM_NS(Value)
}

/// What the assistant does while no text arrives.
namespace AssistantStage {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Thinking, ReadingData, Composing };
Q_ENUM_NS(Value)
}

/// A photo or a file that was sent.
struct SentAttachment {
    VALUE(SentAttachment)
    QML_VALUE_TYPE(sentAttachment)
    FIELD(QString, id);
    FIELD(QString, name);                           // of a file
    FIELD(QString, mimeType);
    FIELD(QString, source);                         // the address of the picture on this device; the file may be gone
};

/// One row of the transcript.
struct TranscriptRow {
    VALUE(TranscriptRow)
    QML_VALUE_TYPE(transcriptRow)
    FIELD(QString, id);
    FIELD(int, kind) = TranscriptRowKind::Question;
    FIELD(QString, text);                           // also the word of a marker
    FIELD(QString, question);                       // the one that a reply answers
    FIELD(QList<SentAttachment>, attachments);
    FIELD(int, status) = ReplyStatus::Complete;
    FIELD(QString, errorCode);                      // of a reply that failed, see `parseAssistantErrorCode`
    FIELD(QString, engine);                         // "openai", "claude", or empty
    FIELD(QString, model);
    FIELD(bool, webSearch) = false;
    FIELD(QList<WebSource>, webSources);
    FIELD(QList<DictionaryEvidence>, dictionaryEvidence);
};

/// A change to the learner's words or wordbooks that the assistant proposes.
struct ProposedChange {
    VALUE(ProposedChange)
    QML_VALUE_TYPE(proposedChange)
    FIELD(QString, tool);                           // as "add_word"
    FIELD(QStringList, keys);                       // what it concerns, as "word" and "reading", and
    FIELD(QStringList, values);                     // what each of these shall be
    FIELD(int, level) = 0;                          // of the JLPT, 0 for none
    FIELD(bool, selected) = true;
};

struct AssistantState {
    VALUE(AssistantState)
    QML_VALUE_TYPE(assistantState)
    FIELD(QString, sessionId) = "general";          // the key of the open conversation
    FIELD(QString, title);
    FIELD(QString, scopeKind) = "general";          // "general", "word", "wordbook" or "quiz"
    FIELD(QString, newestId);                       // the row of the newest message
    FIELD(bool, streaming) = false;                 // a question is being answered
    FIELD(int, stage) = AssistantStage::None;
    FIELD(DateTime, startedAt);                     // when that began
    FIELD(bool, slow) = false;                      // nothing has come for a minute
    FIELD(QList<ProposedChange>, changes);          // wait for the learner's decision
    FIELD(bool, running) = false;                   // the selected ones are being carried out,
    FIELD(int, settled) = 0;                        // and so many are done
    FIELD(QString, incomplete);                     // why the turn ended that proposed them, if it ended early
    ChatScope scope;
};
