/*
 * Turns the rows of a chat into a Responses API request that fits a token budget.
 * `buildResponsesRequest` filters the rows, and `bodyOf` assembles instructions, tools and the
 * input, which `inputOf` lays out as history followed by the responses being continued. Only if
 * the estimated cost exceeds the limit are rows trimmed and the body built again. The set `told`
 * ties the steps together: it holds the IDs of tool calls that are already in the input or will be
 * added later, so none is sent twice.
 */
#include "responses_input.h"
#include "domain/assistant/reading_annotations.h"
#include "features/ai/chat/tokens.h"
#include "features/ai/chat/tool_input.h"
#include "features/ai/chat/web_instruction.h"
#include "strict_tools.h"

namespace {

constexpr qint64 maxTokens = 1033616, tokensOfImage = 1105, tokensOfPage = 1500;

std::string plain(const QString &text) { return text.toStdString(); }

// The data follows `;base64,` unchanged, so it must already be Base64 text. The same holds for
// PDFs below.
Json attachmentPart(const AttachedImage &picture) {
    return {{"type", "input_image"},
        {"image_url", "data:" + plain(picture.mimeType) + ";base64," + picture.data.toStdString()}};
}
Json attachmentPart(const AttachedPdf &pdf) {
    return {{"type", "input_file"}, {"filename", plain(pdf.name)},
        {"file_data", "data:application/pdf;base64," + pdf.data.toStdString()}};
}
Json attachmentPart(const QString &text) { return {{"type", "input_text"}, {"text", plain(text)}}; }

Json questionItem(const ChatMessage &message, const ChatTurnRequest &question) {
    Json parts = Json::array();
    for (const auto &attachment : question.attachmentsOf(message))
        parts += std::visit([](const auto &kind) { return attachmentPart(kind); }, attachment);
    const QString text = message.text();
    // Without attachments the content is a plain string. Otherwise it's a list with the text in
    // front: a text with two pictures gives `input_text`, `input_image`, `input_image`.
    if (parts.empty()) return {{"role", "user"}, {"content", plain(text)}};
    if (!text.isEmpty()) parts.insert(parts.begin(), attachmentPart(text));
    return {{"role", "user"}, {"content", std::move(parts)}};
}

Json outputItem(const Json &callId, const ToolResultBlock *result) {
    return {{"type", "function_call_output"}, {"call_id", callId},
        {"output", toolResultJson(result).dump()}};
}

/// The ID of a tool call in a previous response, or null.
Json callIdOf(const Json &item) {
    return entryOf(item, "type") == "function_call" && entryOf(item, "call_id").is_string()
        ? entryOf(item, "call_id")
        : Json();
}

/// Converts a message. Skips tool calls that were already added.
void addItems(
    const ChatMessage &message, const ChatTurnRequest &question, QSet<QString> &told, Json &items) {
    // Assistant rows that failed or are still streaming match no branch and add nothing.
    if (message.role == ChatRole::user) {
        items += questionItem(message, question);
    } else if (message.role == ChatRole::assistant && message.status != ChatMessageStatus::failed &&
        message.status != ChatMessageStatus::streaming) {
        // The test for emptiness comes after the removal, which may leave nothing to send.
        const std::string text = plain(withoutGeneratedPronunciations(message.text()));
        if (!text.empty()) items += Json{{"role", "assistant"}, {"content", text}};
    } else if (message.role == ChatRole::tool) {
        for (const ChatContentBlock &block : message.content) {
            const auto *result = std::get_if<ToolResultBlock>(&block);
            // A result without arguments is skipped because its call can't be rebuilt, and OpenAI
            // rejects an output that has no call with the same ID.
            if (!result || result->args.is_null() || told.contains(result->toolCallId)) continue;
            told += result->toolCallId;
            const std::string id = plain(result->toolCallId);
            items += Json{{"type", "function_call"}, {"call_id", id},
                {"name", plain(result->toolName.value_or(""))}, {"arguments", result->args.dump()}};
            items += outputItem(id, result);
        }
    }
}

/// Adds the previous responses to the question, each with the results of its tool calls.
void addResponses(
    const ChatContinuation &continuation, QList<ToolResultBlock> results, Json &items) {
    for (const Json &response : continuation.responses) {
        // A response is repeated unchanged and in full before any output is added. Reasoning, call
        // A and call B are thus followed by output A and output B, and the reasoning stays next to
        // the calls it led to.
        for (const Json &item : response) items += item;
        for (const Json &item : response) {
            const Json id = callIdOf(item);
            if (id.is_null()) continue;
            const auto result = std::ranges::find(
                results, QString::fromStdString(id), &ToolResultBlock::toolCallId);
            // A call without a known result still gets an output, since OpenAI rejects a request
            // in which a call remains unanswered.
            items += outputItem(id, result == results.end() ? nullptr : &*result);
            // `results` is a copy, so used entries can be removed. If a later response repeats an
            // ID, it gets the next result with that ID.
            if (result != results.end()) results.erase(result);
        }
    }
}

Json inputOf(const QList<ChatMessage> &rows, const ChatTurnRequest &question) {
    const auto continuation = question.continued(AiProvider::openai);
    QSet<QString> told;
    // Collects the calls of the continued responses before any row is read. `addItems` then skips
    // them, and `addResponses` adds them in their original form at the end.
    if (continuation)
        for (const Json &response : continuation->responses)
            for (const Json &item : response)
                if (const Json id = callIdOf(item); id.is_string())
                    told += QString::fromStdString(id);
    Json items = Json::array();
    QList<ToolResultBlock> results;
    bool answering = false;
    for (const ChatMessage &row : rows) {
        // also the tool calls of an earlier attempt to answer the question
        addItems(row, question, told, items);
        // Tested before `answering` is updated, so results are gathered only from rows after the
        // question, not from the question's own row.
        if (answering)
            for (const ChatContentBlock &block : row.content)
                if (const auto *result = std::get_if<ToolResultBlock>(&block)) results += *result;
        answering |= continuation && row.id == question.questionId();
    }
    // If the question isn't among the rows, the continuation is left out entirely. The budget in
    // `buildResponsesRequest` depends on this.
    if (answering) addResponses(*continuation, results, items);
    return items;
}

// Adds up the values of nested objects and lists. The keys of objects aren't counted, and a
// number, boolean or null counts as 1.
qint64 costOf(const Json &value) {
    if (value.is_string()) return estimateTokens(value.get_ref<const std::string &>());
    if (!value.is_structured()) return 1;
    // Attachments have flat costs because the length of their Base64 data says nothing about the
    // tokens they use.
    if (entryOf(value, "type") == "input_image") return tokensOfImage;
    if (entryOf(value, "type") == "input_file") return tokensOfPage * usualPages;
    qint64 cost = 0;
    for (const Json &part : value) cost += costOf(part);
    return cost;
}
// Adds 4 tokens for each item on top of its content, so three items cost 12 more than their
// values.
qint64 costOfItems(const Json &items) { return costOf(items) + 4 * qint64(items.size()); }
qint64 costOfBody(const Json &body) {
    // Tools are measured as dumped text, because `costOf` would ignore the property names in their
    // schemas. All three entries must exist, as they do in a body made by `bodyOf`.
    return costOf(body["instructions"]) + estimateTokens(body["tools"].dump()) +
        costOfItems(body["input"]);
}

qint64 costOfMessage(const ChatMessage &message) {
    // Each message is measured on its own with an empty set, so a tool call counts here even if
    // the continuation contains it too.
    QSet<QString> told;
    Json items = Json::array();
    addItems(message, {}, told, items);
    return costOfItems(items) + tokensOfAttachments(message, tokensOfImage, tokensOfPage);
}

std::string instructionsOf(const ChatTurnRequest &question) {
    QStringList parts{question.systemPrompt};
    if (question.searchesWeb()) parts += webSearchInstruction();
    if (question.note) parts += *question.note;
    // The scope block is left out of web searches, which also go without the app's own tools.
    if (!question.scopeBlock.isEmpty() && !question.searchesWeb()) parts += question.scopeBlock;
    return plain(parts.join("\n\n"));
}

Json bodyOf(const QList<ChatMessage> &rows, const ChatTurnRequest &question, AiModel model) {
    Json tools = Json::array();
    // Web search replaces the app's tools instead of joining them.
    if (question.searchesWeb()) tools += Json{{"type", "web_search"}};
    else
        for (const ChatToolDef &tool : question.tools) tools += toStrictResponsesTool(tool);
    Json body{{"model", plain(wireName(model))}, {"instructions", instructionsOf(question)},
        {"input", inputOf(rows, question)}, {"tools", std::move(tools)}};
    // The tools are still listed, but the model may not call them.
    if (!question.toolsAllowed) body["tool_choice"] = "none";
    body["reasoning"] = {{"effort", plain(question.effort)}};
    body["max_output_tokens"] = question.maxOutputTokens.value_or(16384);
    // The costs here are estimates. If they turn out too low, OpenAI drops earlier items instead
    // of rejecting the request.
    body["truncation"] = "auto";
    body["store"] = false;
    // OpenAI doesn't store the response, so the next request must include its reasoning
    body["include"] = {"reasoning.encrypted_content"};
    body["stream"] = true;
    if (question.searchesWeb()) {
        // Makes the model search before it answers, with at most three calls.
        body["tool_choice"] = "required";
        body["max_tool_calls"] = 3;
    }
    return body;
}

}  // namespace

std::optional<Json> buildResponsesRequest(const ChatTurnRequest &question, AiModel model) {
    if (!question.questionId()) return {};
    QList<ChatMessage> rows = question.messages;
    // A web search offers none of the tools these rows belong to.
    if (question.searchesWeb())
        rows.removeIf([](const ChatMessage &row) { return row.role == ChatRole::tool; });
    rows = withoutOldToolRows(rows);
    Json body = bodyOf(rows, question, model);
    if (costOfBody(body) <= maxTokens) return body;

    // What remains for the rows after the fixed parts. A body without rows contains no
    // continuation, so its responses are subtracted separately. If instructions and tools cost
    // 33616 and the responses 100000, then 1033616 - 33616 - 100000 = 900000 tokens are left.
    qint64 left = maxTokens - costOfBody(bodyOf({}, question, model));
    if (const auto continuation = question.continued(AiProvider::openai))
        for (const Json &response : continuation->responses) left -= costOfItems(response);
    rows = trimHistoryToBudget(rows, left, costOfMessage);
    const auto isAsked = [id = question.questionId()](
                             const ChatMessage &row) { return row.id == id; };
    // A request without the question itself would be pointless, so trimming it away counts as
    // failure.
    if (std::ranges::none_of(rows, isAsked)) return {};
    body = bodyOf(rows, question, model);
    // The sum over single rows can differ from the cost of the finished body, so the body is
    // measured once more.
    return costOfBody(body) <= maxTokens ? std::optional(std::move(body)) : std::nullopt;
}
