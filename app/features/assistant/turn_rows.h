#pragma once
#include "features/ai/chat/chat_message.h"

/// Creates a message with the current time, and a new ID unless one is given.
ChatMessage newMessage(ChatRole role, const QString &sessionKey, QList<ChatContentBlock> content,
    const QString &id = {});

/// Joins the parts of a reply, skipping empty ones.
QString joinedReply(QStringList parts, const QString &last);
/// Tells the model to finish now.
QString wrapUpInstruction(qsizetype proposedChanges);

/// Whether this is the result of a tool that has proposed a change.
bool isProposal(const ChatMessage &row);
/// Whether the latest reply has proposed changes without a decision. Those of a stopped reply were
/// never offered.
bool hasUndecidedProposals(const QList<ChatMessage> &rows);
/// Whether the learner has confirmed some of them.
bool hasConfirmedProposals(const QList<ChatMessage> &rows);
/// Without the changes that the latest reply has proposed.
QList<ChatMessage> withoutProposals(QList<ChatMessage> rows);
/// Marks the last proposed changes as rejected for the model.
QList<ChatMessage> withDiscardedProposals(QList<ChatMessage> rows);
