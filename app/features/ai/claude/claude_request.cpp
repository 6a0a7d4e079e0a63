#include "claude_request.h"
#include "claude_messages.h"
#include "claude_tools.h"
#include "features/ai/chat/tokens.h"
#include "features/ai/chat/web_instruction.h"

namespace {

constexpr qint64 maxTokens = 968000, mostOfHistory = 60000, tokensOfImage = 1600,
                 tokensOfPage = 3000;

Json systemOf(const ChatTurnRequest &question) {
    if (question.searchesWeb())
        return Json::array({textBlock(question.systemPrompt + "\n\n" + webSearchInstruction())});
    Json system = Json::array({textBlock(question.systemPrompt)});
    if (!question.scopeBlock.isEmpty()) system += textBlock(question.scopeBlock);
    return system;
}

Json toolsOf(const ChatTurnRequest &question) {
    if (question.searchesWeb())
        return Json::array(
            {{{"type", "web_search_20250305"}, {"name", "web_search"}, {"max_uses", 3}}});
    Json tools = Json::array();
    for (const ChatToolDef &tool : question.tools) tools += toClaudeTool(tool);
    return tools;
}

qint64 costOf(const Json &value) {
    if (value.is_string()) return estimateTokens(value.get_ref<const std::string &>());
    if (!value.is_structured()) return 1;
    if (entryOf(value, "type") == "image") return tokensOfImage;
    if (entryOf(value, "type") == "document") return tokensOfPage * usualPages;
    qint64 cost = value.is_array() ? 4 : 0;
    for (const Json &part : value) cost += costOf(part);
    return cost;
}

qint64 costOfText(const ChatMessage &row) {
    const ChatTurnRequest nothing;
    ClaudeMessages messages(nothing);
    messages.add(row);
    return costOf(messages.messages());
}

qint64 costOfAttachments(const ChatMessage &row) {
    return tokensOfAttachments(row, tokensOfImage, tokensOfPage);
}

/// `turn` starts with the question.
Json messagesOf(const ChatTurnRequest &question, const QList<ChatMessage> &history,
    const QList<ChatMessage> &turn) {
    const auto continuation = question.continued(AiProvider::claude);
    const bool withCalls = !question.searchesWeb() && !question.tools.isEmpty();
    ClaudeMessages messages(question);
    // also the tool calls of an earlier attempt to answer the question
    for (const ChatMessage &row : history + turn)
        if (withCalls || row.role != ChatRole::tool) messages.add(row);
    if (continuation) messages.add(*continuation, turn.sliced(1));
    if (question.note) messages.say("user", Json::array({textBlock(*question.note)}));
    return messages.mergedByRole(question.searchesWeb() && continuation);
}

Json bodyOf(const ChatTurnRequest &question, AiModel model, const Json &system, const Json &tools,
    Json messages) {
    Json body{{"model", wireName(model).toStdString()},
        {"max_tokens", question.maxOutputTokens.value_or(32000)}, {"system", system},
        {"messages", std::move(messages)}};
    if (!tools.empty()) body["tools"] = tools;
    if (!tools.empty() && !question.toolsAllowed) body["tool_choice"] = {{"type", "none"}};
    body["output_config"] = {{"effort", question.effort.toStdString()}};
    body["cache_control"] = {{"type", "ephemeral"}};
    body["stream"] = true;
    return body;
}

}  // namespace

std::optional<Json> buildClaudeRequest(const ChatTurnRequest &question, AiModel model) {
    const QList<ChatMessage> rows = withoutOldToolRows(question.messages);
    const auto asked = std::ranges::find(
        rows, question.questionId(), [](const ChatMessage &row) { return std::optional(row.id); });
    if (asked == rows.end()) return {};
    const QList<ChatMessage> history(rows.begin(), asked), turn(asked, rows.end());
    const Json system = systemOf(question), tools = toolsOf(question);
    const qint64 fixed = costOf(system) + estimateTokens(tools.dump());

    // Keeps the latest attachments in the context if they fit, since further questions often refer
    // to them.
    const auto attached = std::find_if(rows.rbegin(), rows.rend(),
        [](const ChatMessage &row) { return costOfAttachments(row) > 0; });
    for (const bool free : {true, false}) {
        const auto cost = [&](const ChatMessage &row) {
            return costOfText(row) +
                (free && attached != rows.rend() && row.id == attached->id
                        ? 0
                        : costOfAttachments(row));
        };
        const QList<ChatMessage> kept =
            trimHistoryToBudget(history, mostOfHistory - fixed - cost(turn.first()), cost);
        Json messages = messagesOf(question, kept, turn);
        if (fixed + costOf(messages) <= maxTokens)
            return bodyOf(question, model, system, tools, std::move(messages));
    }
    return {};
}
