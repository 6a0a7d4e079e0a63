#pragma once
#include "features/ai/chat/chat_message.h"

/// Creates a message with the current time, and a new ID unless one is given.
ChatMessage newMessage(ChatRole role, const QString &sessionKey, QList<ChatContentBlock> content,
    const QString &id = {});

/// Joins the parts of a reply, skipping empty ones.
QString joinedReply(QStringList parts, const QString &last);
/// Tells the model to finish now.
QString wrapUpInstruction(qsizetype proposedChanges);

/// ID of the latest question.
QString newestQuestion(const QList<ChatMessage> &rows);
/// ID of the last message that answers a question.
QString lastAnswer(const QList<ChatMessage> &rows, const QString &question);

/// Whether this is the result of a tool that has proposed a change.
bool isProposal(const ChatMessage &row);
/// Whether the learner has decided on the changes that were proposed for a question, on any device:
/// a decision adds another message after the reply.
bool isDecided(const QList<ChatMessage> &rows, const QString &question);
/// Whether the latest reply has proposed changes without a decision. Those of a stopped reply were
/// never offered.
bool hasUndecidedProposals(const QList<ChatMessage> &rows);
/// Whether the learner has confirmed some of them.
bool hasConfirmedProposals(const QList<ChatMessage> &rows);
/// Without the changes that the latest reply has proposed.
QList<ChatMessage> withoutProposals(QList<ChatMessage> rows);
/// Marks the changes that were proposed for a question as rejected for the model.
QList<ChatMessage> withDiscardedProposals(QList<ChatMessage> rows, const QString &question);
