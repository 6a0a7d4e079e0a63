#pragma once
#include "domain/assistant/chat_scope.h"
#include "transcript_row.h"

/// What the assistant does while no text arrives.
namespace AssistantStage {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Thinking, ReadingData, Composing };
Q_ENUM_NS(Value)
}  // namespace AssistantStage

/// A change to the learner's words or wordbooks that the assistant proposes.
struct ProposedChange {
    VALUE(ProposedChange)
    QML_VALUE_TYPE(proposedChange)
    FIELD(QString, textKey);  // of `aiActions`, tells what is done
    // what is told of it, as "word" and "reading", and
    FIELD(QStringList, keys);
    FIELD(QStringList, values);  // what each of these is or shall be
    FIELD(QStringList, about);   // the keys that say what it concerns
    FIELD(bool, selected) = true;
};

struct AssistantState {
    VALUE(AssistantState)
    QML_VALUE_TYPE(assistantState)
    FIELD(QString, sessionId) = "general";  // the key of the open conversation
    FIELD(QString, title);
    FIELD(QString, newestId);           // the row of the newest message
    FIELD(bool, streaming) = false;     // a question is being answered
    FIELD(bool, replyArrived) = false;  // while this conversation was open
    FIELD(int, stage) = AssistantStage::None;
    FIELD(DateTime, startedAt);             // when that began
    FIELD(bool, slow) = false;              // nothing has come for a minute
    FIELD(QList<ProposedChange>, changes);  // wait for the learner's decision
    FIELD(bool, running) = false;           // the selected ones are being carried out,
    FIELD(int, settled) = 0;                // and so many are done
    // why the turn ended that proposed them, if it ended early
    FIELD(QString, incomplete);
    ChatScope scope;
    Q_PROPERTY(bool aboutWordbook READ aboutWordbook FINAL)
    bool aboutWordbook() const { return kindOf(scope) == ChatScopeKind::wordbook; }
};
