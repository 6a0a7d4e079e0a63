#pragma once
#include "domain/assistant/chat_scope.h"
#include "features/assistant/transcript/transcript_row.h"

/// Progress of a reply without text yet.
namespace AssistantStage {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Thinking, ReadingData, Composing };
Q_ENUM_NS(Value)
}  // namespace AssistantStage

/// A change to words or wordbooks, proposed by the assistant.
struct ProposedChange {
    VALUE(ProposedChange)
    QML_VALUE_TYPE(proposedChange)
    FIELD(QString, textKey);  // key in `aiActions`
    // label keys such as "word" and "reading"
    FIELD(QStringList, keys);
    FIELD(QStringList, values);  // the values of these labels
    FIELD(QStringList, about);   // the keys that identify the object
    FIELD(bool, selected) = true;
};

struct AssistantState {
    VALUE(AssistantState)
    QML_VALUE_TYPE(assistantState)
    FIELD(QString, sessionId) = "general";  // key of the open conversation
    FIELD(QString, title);
    FIELD(QString, newestId);           // the row of the newest message
    FIELD(bool, streaming) = false;     // a question is being answered
    FIELD(bool, replyArrived) = false;  // while this conversation was open
    FIELD(int, stage) = AssistantStage::None;
    FIELD(DateTime, startedAt);             // of the current reply
    FIELD(bool, slow) = false;              // no data for a minute
    FIELD(QList<ProposedChange>, changes);  // waiting for confirmation
    FIELD(bool, continued) = false;         // on another device since these changes were proposed
    FIELD(bool, awaitedElsewhere) = false;  // another device has proposed changes to confirm
    FIELD(bool, unreadable) = false;        // its messages on this device are damaged
    FIELD(bool, running) = false;           // the selected changes are being applied
    FIELD(int, settled) = 0;                // number of applied changes
    // what came of the latest changes, or why those that wait couldn't be applied
    FIELD(QString, outcome);
    // error code if the turn ended before all changes were proposed
    FIELD(QString, incomplete);
    ChatScope scope;
    Q_PROPERTY(bool aboutWordbook READ aboutWordbook FINAL)
    bool aboutWordbook() const { return kindOf(scope) == ChatScopeKind::wordbook; }
};
