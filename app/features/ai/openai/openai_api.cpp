/*
 * Adapts the shared provider interface to OpenAI's Responses API. Chat turns are delegated:
 * `buildResponsesRequest` makes the body, `ResponsesStreamParser` reads the streamed reply, and
 * the functions of `openai_errors.h` classify failures. Single completions, which are answered in
 * one piece, are built and parsed here. The adapter has no fields, so one instance serves all
 * callers.
 */
#include "features/ai/chat/provider_api.h"
#include "openai_errors.h"
#include "responses_input.h"
#include "responses_stream_parser.h"

namespace {

class OpenAiApi : public ProviderApi {
    QByteArray path() const override { return "/responses"; }
    HttpRequest::Headers headers(const QByteArray &key) const override {
        return {{"Authorization", "Bearer " + key}};
    }
    AiError httpError(int status, const Json &error) const override {
        return openAiHttpError(status, error);
    }
    AiError streamError(const Json &error) const override { return openAiStreamError(error); }
    std::optional<Json> body(const ChatTurnRequest &question, AiModel model) const override {
        return buildResponsesRequest(question, model);
    }
    std::unique_ptr<ReplyStreamParser> reader(const ChatTurnRequest &question) const override {
        return std::make_unique<ResponsesStreamParser>(question);
    }
    Json body(const CompletionRequest &question) const override;
    CompletionResult parseCompletion(const Json &answer) const override;
};

// A question carries either text or a picture: if `png` is set, it replaces `text` as the input.
Json OpenAiApi::body(const CompletionRequest &question) const {
    Json input = question.text.toStdString();
    if (!question.png.isEmpty()) {
        const std::string url = "data:image/png;base64," + question.png.toBase64().toStdString();
        const Json picture{{"type", "input_image"}, {"image_url", url}, {"detail", "high"}};
        input = Json::array({{{"role", "user"}, {"content", Json::array({picture})}}});
    }
    Json body{{"model", wireName(question.model).toStdString()}};
    if (!question.instruction.isEmpty()) body["instructions"] = question.instruction.toStdString();
    body["input"] = std::move(input);
    body["reasoning"] = {{"effort", question.effort}};
    body["max_output_tokens"] = question.maxTokens;
    body["store"] = false;
    // Strict mode demands that the schema lists every property as required and forbids additional
    // ones, so callers must pass a schema of that form.
    if (question.schema)
        body["text"] = {{"format",
            {{"type", "json_schema"}, {"name", question.schema->name}, {"strict", true},
                {"schema", question.schema->json}}}};
    return body;
}

CompletionResult OpenAiApi::parseCompletion(const Json &answer) const {
    // A successful response also has an `error` property, which is null, so only an object counts
    // as a failure.
    if (const Json &error = entryOf(answer, "error"); error.is_object())
        return {.error = streamError(error)};
    const Json &status = entryOf(answer, "status");
    // Text that was cut off isn't returned, since a partial answer to a schema wouldn't be valid
    // JSON.
    if (status == "incomplete") return {.error = AiError::streamInterrupted};
    if (status != "completed") return {.error = AiError::streamMalformed};
    CompletionResult said;
    // Skips other items, such as reasoning, and joins the text parts without a separator: "ab" and
    // "cd" give "abcd". A refusal discards whatever was gathered before it.
    for (const Json &item : entryOf(answer, "output")) {
        if (entryOf(item, "type") != "message") continue;
        if (entryOf(item, "status") == "incomplete") return {.error = AiError::streamInterrupted};
        for (const Json &part : entryOf(item, "content")) {
            if (entryOf(part, "type") == "refusal") return {.error = AiError::refused};
            if (entryOf(part, "type") == "output_text" && entryOf(part, "text").is_string())
                said.text += part["text"];
        }
    }
    return said;
}

}  // namespace

const ProviderApi &openAiApi() {
    // Created on the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const OpenAiApi api;
    return api;
}
