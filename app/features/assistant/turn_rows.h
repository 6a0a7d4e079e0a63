#pragma once
#include "chat_message.h"

/// A row that is made now. An identifier is made up unless one is given.
ChatMessage newMessage(ChatRole role, const QString &sessionKey, QList<ChatContentBlock> content,
    const QString &id = {});

/// The parts of a reply as one text. Those that say nothing are left out.
QString joinedReply(QStringList parts, const QString &last);
/// Tells the model that its next answer is the last.
QString wrapUpInstruction(qsizetype proposedChanges);

/// Whether the changes that the newest reply proposes still wait for the learner.
bool hasUndecidedProposals(const QList<ChatMessage> &rows);
/// Tells the model that nothing came of the changes that it proposed last.
QList<ChatMessage> withDiscardedProposals(QList<ChatMessage> rows);
