#pragma once
#include "domain/assistant/chat_scope.h"
#include "chat_turn.h"

/// The tools that a conversation offers, several terms, words or items in one call where that makes
/// sense.
QList<ChatToolDef> nativeToolsFor(ChatScopeKind kind);
/// Searches the web for something public. Offered beside the others when a question has no
/// attachments.
ChatToolDef publicSearchTool();
/// What one call for a single word or wordbook must hold.
std::optional<ChatToolDef> getChatTool(const QString &name);

/// The single calls that a call with a list stands for, or nothing for a call without one. Throws a
/// ToolRefusal when the list is missing.
std::optional<QList<Json>> nativeBatchItems(const QString &tool, const Json &args);
/// What may be sent to a search engine: a short question without addresses.
std::optional<QString> publicWebSearchQuery(const Json &query);
