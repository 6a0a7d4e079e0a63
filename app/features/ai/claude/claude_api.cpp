#include "claude_errors.h"
#include "claude_request.h"
#include "claude_stream_parser.h"
#include "features/ai/chat/provider_api.h"

namespace {

class ClaudeApi : public ProviderApi {
    QByteArray path() const override { return "/messages"; }
    HttpRequest::Headers headers(const QByteArray &key) const override {
        return {{"x-api-key", key}, {"anthropic-version", "2023-06-01"}};
    }
    AiError httpError(int status, const Json &error) const override {
        return claudeHttpError(status, error);
    }
    AiError streamError(const Json &error) const override { return claudeStreamError(error); }
    std::optional<Json> body(const ChatTurnRequest &question, AiModel model) const override {
        return buildClaudeRequest(question, model);
    }
    std::unique_ptr<ReplyStreamParser> reader(const ChatTurnRequest &question) const override {
        return std::make_unique<ClaudeStreamParser>(question);
    }
    bool mayReturnEmpty() const override { return true; }
    Json body(const CompletionRequest &question) const override;
    CompletionResult parseCompletion(const Json &answer) const override;
};

Json ClaudeApi::body(const CompletionRequest &question) const {
    Json content = question.text.toStdString();
    if (!question.png.isEmpty())
        content = Json::array({{{"type", "image"},
            {"source",
                {{"type", "base64"}, {"media_type", "image/png"},
                    {"data", question.png.toBase64().toStdString()}}}}});
    Json body{
        {"model", wireName(question.model).toStdString()}, {"max_tokens", question.maxTokens}};
    if (!question.instruction.isEmpty()) body["system"] = question.instruction.toStdString();
    body["messages"] = Json::array({{{"role", "user"}, {"content", std::move(content)}}});
    body["output_config"] = {{"effort", question.effort}};
    if (question.schema)
        body["output_config"]["format"] = {
            {"type", "json_schema"}, {"schema", question.schema->json}};
    return body;
}

CompletionResult ClaudeApi::parseCompletion(const Json &answer) const {
    if (const Json &error = entryOf(answer, "error"); error.is_object())
        return {.error = streamError(error)};
    if (entryOf(answer, "type") != "message") return {.error = AiError::streamMalformed};
    const Json &reason = entryOf(answer, "stop_reason");
    if (reason == "refusal") return {.error = AiError::refused};
    if (reason != "end_turn") return {.error = AiError::streamInterrupted};
    CompletionResult said;
    for (const Json &part : entryOf(answer, "content"))
        if (entryOf(part, "type") == "text" && entryOf(part, "text").is_string())
            said.text += part["text"];
    return said;
}

}  // namespace

const ProviderApi &claudeApi() {
    static const ClaudeApi api;
    return api;
}
