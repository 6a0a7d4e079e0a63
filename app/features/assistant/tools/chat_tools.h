#pragma once
#include "domain/assistant/chat_scope.h"
#include "features/ai/chat/chat_turn.h"

/// The tools for a conversation.
QList<ChatToolDef> nativeToolsFor(ChatScopeKind kind);
/// The tool for a public web search. Only offered for questions without attachments.
ChatToolDef publicSearchTool();
/// Validates a search query, which must be short and without URLs.
std::optional<QString> publicWebSearchQuery(const Json &query);
