#include "claude_stream_parser.h"
#include "claude_errors.h"
#include "features/ai/chat/tool_input.h"

void ClaudeStreamParser::read(const std::string &type, const Json &data) {
    if (type == "message_start") {
        readUsage(entryOf(entryOf(data, "message"), "usage"));
    } else if (type == "content_block_start") {
        const Json &block = entryOf(data, "content_block");
        if (!entryOf(data, "index").is_number_integer() || !block.is_object() || block.empty())
            return fail(AiError::streamMalformed);
        if (entryOf(block, "type") != "text") startParagraph();
        if (entryOf(block, "type") == "fallback") forgetAllButText();
        blocks_[data["index"]] = {.json = block};
    } else if (type == "content_block_delta") {
        const auto found = blocks_.find(data.value("index", -1));
        if (found == blocks_.end()) return fail(AiError::streamMalformed);
        readPiece(found->second, entryOf(data, "delta"));
    } else if (type == "message_delta") {
        if (const Json &reason = entryOf(entryOf(data, "delta"), "stop_reason"); reason.is_string())
            stopReason_ = reason;
        readUsage(entryOf(data, "usage"));
    } else if (type == "message_stop") {
        finish();
    } else if (type == "error") {
        fail(claudeStreamError(entryOf(data, "error")));
    }
}

/// Later values replace earlier ones; missing values keep them.
void ClaudeStreamParser::readUsage(const Json &usage) {
    const auto read = [&](std::optional<qint64> &count, const char *name) {
        if (const Json &value = entryOf(usage, name); value.is_number_integer())
            count = value.get<qint64>();
    };
    ChatUsage &known = reply_.usage;
    read(uncached_, "input_tokens");
    read(known.cachedInputTokens, "cache_read_input_tokens");
    read(known.cacheWriteInputTokens, "cache_creation_input_tokens");
    read(known.outputTokens, "output_tokens");
    if (uncached_ || known.cachedInputTokens || known.cacheWriteInputTokens)
        known.inputTokens = uncached_.value_or(0) + known.cachedInputTokens.value_or(0) +
            known.cacheWriteInputTokens.value_or(0);
}

/// After a fallback to another model, the thinking and tool calls of the first one are invalid.
void ClaudeStreamParser::forgetAllButText() {
    std::erase_if(
        blocks_, [](const auto &known) { return entryOf(known.second.json, "type") != "text"; });
}

void ClaudeStreamParser::readPiece(Block &block, const Json &delta) {
    const Json &type = entryOf(delta, "type");
    const auto grow = [&](const char *field) {
        Json &text = block.json[field];
        if (text.is_null()) text = "";
        text.get_ref<std::string &>() += delta.value(field, std::string());
    };
    if (type == "text_delta") {
        grow("text");
        say(delta.value("text", std::string()));
        block.end = reply_.text.size();
    } else if (type == "thinking_delta") {
        grow("thinking");
    } else if (type == "signature_delta") {
        grow("signature");
    } else if (type == "input_json_delta") {
        block.input += delta.value("partial_json", std::string());
    } else if (type == "citations_delta" && searchesWeb_ &&
        entryOf(entryOf(delta, "citation"), "type") == "web_search_result_location") {
        block.json["citations"] += delta["citation"];
    }
}

/// Text blocks contain their own citations.
QList<Json> ClaudeStreamParser::citations() const {
    QList<Json> found;
    for (const auto &[index, block] : blocks_) {
        for (Json citation : entryOf(block.json, "citations")) {
            citation["end"] = block.end;
            found += citation;
        }
    }
    return found;
}

static bool everySearchFailed(const QList<Json> &responses) {
    int searches = 0, failures = 0;
    for (const Json &response : responses) {
        for (const Json &block : response) {
            searches += block["type"] == "web_search_tool_result";
            failures +=
                entryOf(entryOf(block, "content"), "type") == "web_search_tool_result_error";
        }
    }
    return searches && failures == searches;
}

void ClaudeStreamParser::finish() {
    const bool cut = stopReason_ == "max_tokens" || stopReason_ == "model_context_window_exceeded";
    reply_.paused = stopReason_ == "pause_turn";
    if (stopReason_ == "refusal") return fail(AiError::refused);
    if (reply_.paused && !searchesWeb_) return fail(AiError::unexpected);

    Json response = Json::array();
    for (auto &[index, block] : blocks_) {
        const Json input = block.input.empty() ? Json::object() : parseToolInput(block.input);
        if (block.json.contains("input") && input.is_object()) block.json["input"] = input;
        if (block.json["type"] == "tool_use")
            call(entryOf(block.json, "id"), entryOf(block.json, "name"), cut ? Json() : input);
        if (block.json["type"] != "fallback") response += block.json;
    }
    if (searchesWeb_) reply_.webSources = WebSource::parse(citations());
    if (searchesWeb_ && !reply_.paused && reply_.webSources.isEmpty() &&
        everySearchFailed(before_.responses + QList{response}))
        return fail(AiError::unexpected);
    end(cut, std::move(response));
}
