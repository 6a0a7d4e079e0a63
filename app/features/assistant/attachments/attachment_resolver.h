#pragma once
#include "core/task.h"
#include "features/ai/chat/chat_turn.h"

class ChatSessionStore;

/// Loads the content of all attachments for a model. Skips missing ones.
Task<QHash<QString, AttachmentContent>> resolveAttachments(
    ChatSessionStore &store, QString sessionKey, QList<ChatMessage> rows);
