#pragma once
#include "completion_request.h"
#include "core/http/http.h"
#include "reply_stream_parser.h"

/// What differs between the providers.
class ProviderApi {
public:
    virtual ~ProviderApi() = default;
    /// Where its server is asked, and with which headers.
    virtual QByteArray path() const = 0;
    virtual HttpRequest::Headers headers(const QByteArray &key) const = 0;
    /// What a refusal means, by its status and what it says of the error. Null when it says
    /// nothing.
    virtual AiError httpError(int status, const Json &error) const = 0;
    /// What an error in the middle of an answer means.
    virtual AiError streamError(const Json &error) const = 0;

    /// Asks for a reply. Nothing when it is too long for the model. Called on another thread.
    virtual std::optional<Json> body(const ChatTurnRequest &question, AiModel model) const = 0;
    virtual std::unique_ptr<ReplyStreamParser> reader(const ChatTurnRequest &question) const = 0;
    /// Whether a reply without text may just have gone wrong, so that the same is asked once more.
    virtual bool mayComeEmpty() const { return false; }

    /// Asks a question that is answered at once, and reads the answer.
    virtual Json body(const CompletionRequest &question) const = 0;
    virtual CompletionResult parseCompletion(const Json &answer) const = 0;
};

const ProviderApi &openAiApi();
const ProviderApi &claudeApi();
inline const ProviderApi &apiOf(AiProvider provider) {
    return provider == AiProvider::openai ? openAiApi() : claudeApi();
}
