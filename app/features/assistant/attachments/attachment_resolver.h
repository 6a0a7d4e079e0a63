#pragma once
#include "chat_turn.h"
#include "core/task.h"

class ChatSessionStore;

/// Loads the content of all attachments for a model. Skips missing ones.
Task<QHash<QString, AttachmentContent>> resolveAttachments(
    ChatSessionStore &store, QString sessionKey, QList<ChatMessage> rows);
