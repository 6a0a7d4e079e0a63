#pragma once
#include "chat_turn.h"
#include "domain/assistant/chat_scope.h"

/// The tools that a conversation offers.
QList<ChatToolDef> nativeToolsFor(ChatScopeKind kind);
/// Searches the web for something public. Offered beside the others when a question has no
/// attachments.
ChatToolDef publicSearchTool();
/// What may be sent to a search engine: a short question without addresses.
std::optional<QString> publicWebSearchQuery(const Json &query);
