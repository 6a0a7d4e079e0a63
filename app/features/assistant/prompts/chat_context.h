#pragma once
#include "core/task.h"
#include "domain/assistant/chat_scope.h"

class Session;

// What the assistant learns of the thing that a conversation is about.

/// Finds out which quiz of the server is meant. A card of a practice stands for its word.
Task<ChatScope> resolveScope(Session &session, ChatScope scope);
/// Tells the server what the conversation is about.
Task<> bindContext(Session &session, QString sessionKey, ChatScope scope);
/// What a new conversation is called. Never fails.
Task<QString> titleForScope(Session &session, ChatScope scope);
/// Tells the model about it. Never fails.
Task<QString> scopeBlock(Session &session, ChatScope scope);
