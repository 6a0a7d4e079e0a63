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
};

}  // namespace

const ProviderApi &openAiApi() {
    static const OpenAiApi api;
    return api;
}
