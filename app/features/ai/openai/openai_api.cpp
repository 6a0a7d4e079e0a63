#include "openai_errors.h"
#include "provider_api.h"
#include "responses_input.h"
#include "responses_reader.h"

namespace {

class OpenAiApi : public ProviderApi {
    QByteArray path() const override { return "/responses"; }
    HttpRequest::Headers headers(const QByteArray &key) const override {
        return {{"Authorization", "Bearer " + key}};
    }
    AiError refusal(int status, const Json &error) const override {
        return openAiRefusal(status, error);
    }
    AiError interruption(const Json &error) const override { return openAiInterruption(error); }
    std::optional<Json> body(const ChatTurnRequest &question, AiModel model) const override {
        return buildResponsesRequest(question, model);
    }
    std::unique_ptr<ReplyReader> reader(const ChatTurnRequest &question) const override {
        return std::make_unique<ResponsesReader>(question);
    }
    Json body(const BriefQuestion &question) const override;
    BriefAnswer briefAnswer(const Json &answer) const override;
};

Json OpenAiApi::body(const BriefQuestion &question) const {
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
    body["max_output_tokens"] = question.mostTokens;
    body["store"] = false;
    if (question.form)
        body["text"] = {{"format",
            {{"type", "json_schema"}, {"name", question.form->name}, {"strict", true},
                {"schema", question.form->schema}}}};
    return body;
}

BriefAnswer OpenAiApi::briefAnswer(const Json &answer) const {
    if (const Json &error = entryOf(answer, "error"); error.is_object())
        return {.error = interruption(error)};
    const Json &status = entryOf(answer, "status");
    if (status == "incomplete") return {.error = AiError::streamInterrupted};
    if (status != "completed") return {.error = AiError::streamMalformed};
    BriefAnswer said;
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
    static const OpenAiApi api;
    return api;
}
