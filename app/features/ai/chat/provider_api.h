#pragma once
#include "completion_request.h"
#include "core/http/http.h"
#include "reply_stream_parser.h"

/// Abstracts the differences between the APIs of the providers.
class ProviderApi {
public:
    virtual ~ProviderApi() = default;
    /// URL and headers of the endpoint.
    virtual QByteArray path() const = 0;
    virtual HttpRequest::Headers headers(const QByteArray &key) const = 0;
    /// Classifies an error response. `error` is null if it has no body.
    virtual AiError httpError(int status, const Json &error) const = 0;
    /// Classifies an error event in a stream.
    virtual AiError streamError(const Json &error) const = 0;

    /// Builds the request for a reply. Nothing if it exceeds the context window. Called on another
    /// thread.
    virtual std::optional<Json> body(const ChatTurnRequest &question, AiModel model) const = 0;
    virtual std::unique_ptr<ReplyStreamParser> reader(const ChatTurnRequest &question) const = 0;
    /// Whether a reply without text is a known glitch, so that the request should be repeated.
    virtual bool mayReturnEmpty() const { return false; }

    /// Builds a completion request, and parses its response.
    virtual Json body(const CompletionRequest &question) const = 0;
    virtual CompletionResult parseCompletion(const Json &answer) const = 0;
};

const ProviderApi &openAiApi();
const ProviderApi &claudeApi();
inline const ProviderApi &apiOf(AiProvider provider) {
    return provider == AiProvider::openai ? openAiApi() : claudeApi();
}
