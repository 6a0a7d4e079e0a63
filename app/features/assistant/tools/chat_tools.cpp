#include "chat_tools.h"
#include "chat_tool.h"
#include "core/json/codec.h"
#include "tool_schemas.h"
#include <QRegularExpression>

/// Currently the same for all scopes.
QList<ChatToolDef> nativeToolsFor(ChatScopeKind) {
    QList<ChatToolDef> definitions;
    for (const QueryTool &tool : searchTools()) definitions += tool.definition;
    for (const ChangeTool &tool : changeTools()) {
        definitions += tool.definition;
        definitions.last().write = true;
    }
    for (const QueryTool &tool : listTools()) definitions += tool.definition;
    return definitions;
}

ChatToolDef publicSearchTool() {
    return {"search_public_web",
        "Find current public information, sources or images when a web lookup is needed. Use only "
        "a short, standalone query about a public topic.",
        schema::object({"query"}, {{"query", schema::text}})};
}

std::optional<QString> publicWebSearchQuery(const Json &query) {
    static const QRegularExpression unfit(
        "[\\x{0}-\\x{1f}\\x{7f}\\x{202a}-\\x{202e}\\x{2066}-\\x{2069}@]|://");
    if (!query.is_string()) return {};
    const QString text = decodeText(query).trimmed();
    if (text.isEmpty() || text.toUcs4().size() > 160 || unfit.match(text).hasMatch()) return {};
    return text;
}
