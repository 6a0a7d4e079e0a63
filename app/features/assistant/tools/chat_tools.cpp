#include "chat_tools.h"
#include "chat_tool.h"
#include "core/json/codec.h"
#include "tool_forms.h"
#include <QRegularExpression>

/// Currently the same for all scopes.
QList<ChatToolDef> nativeToolsFor(ChatScopeKind) {
    QList<ChatToolDef> forms;
    for (const QueryTool &tool : searchTools()) forms += tool.form;
    for (const ChangeTool &tool : changeTools()) {
        forms += tool.form;
        forms.last().write = true;
    }
    for (const QueryTool &tool : listTools()) forms += tool.form;
    return forms;
}

ChatToolDef publicSearchTool() {
    return {"search_public_web",
        "Find current public information, sources or images when a web lookup is needed. Use only "
        "a short, standalone query about a public topic.",
        form::object({"query"}, {{"query", form::text}})};
}

std::optional<QString> publicWebSearchQuery(const Json &query) {
    static const QRegularExpression unfit(
        "[\\x{0}-\\x{1f}\\x{7f}\\x{202a}-\\x{202e}\\x{2066}-\\x{2069}@]|://");
    if (!query.is_string()) return {};
    const QString text = decodeText(query).trimmed();
    if (text.isEmpty() || text.toUcs4().size() > 160 || unfit.match(text).hasMatch()) return {};
    return text;
}
