#pragma once
#include "core/task.h"
#include "domain/assistant/chat_scope.h"

class Session;

// The subject of a conversation as context for the model.

/// Determines the quiz session on the server. A practice card becomes a word scope.
Task<ChatScope> resolveScope(Session &session, ChatScope scope);
/// Registers the conversation's scope on the server.
Task<> bindContext(Session &session, QString sessionKey, ChatScope scope);
/// The initial title of a conversation. Never throws.
Task<QString> titleForScope(Session &session, ChatScope scope);
/// The part of the prompt that describes the scope. Never throws.
Task<QString> scopeBlock(Session &session, ChatScope scope);
