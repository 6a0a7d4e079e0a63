#pragma once
#include "chat_turn.h"
#include "core/task.h"

class ChatSessionStore;

/// What the attachments of a conversation hold, for a model to read. Those that are gone are left
/// out.
Task<QHash<QString, AttachmentContent>> resolveAttachments(
    ChatSessionStore &store, QString sessionKey, QList<ChatMessage> rows);
