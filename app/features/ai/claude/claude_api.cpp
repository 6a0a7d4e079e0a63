#include "claude_errors.h"
#include "claude_reader.h"
#include "claude_request.h"
#include "provider_api.h"

namespace {

class ClaudeApi : public ProviderApi {
    QByteArray path() const override { return "/messages"; }
    HttpRequest::Headers headers(const QByteArray &key) const override {
        return {{"x-api-key", key}, {"anthropic-version", "2023-06-01"}};
    }
    AiError refusal(int status, const Json &error) const override {
        return claudeRefusal(status, error);
    }
    AiError interruption(const Json &error) const override { return claudeInterruption(error); }
    std::optional<Json> body(const ChatTurnRequest &question, AiModel model) const override {
        return buildClaudeRequest(question, model);
    }
    std::unique_ptr<ReplyReader> reader(const ChatTurnRequest &question) const override {
        return std::make_unique<ClaudeReader>(question);
    }
    bool mayComeEmpty() const override { return true; }
};

}  // namespace

const ProviderApi &claudeApi() {
    static const ClaudeApi api;
    return api;
}
