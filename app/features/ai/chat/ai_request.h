#pragma once
#include "ai_error.h"
#include "core/http/http.h"

class Session;

/// The response of a provider, or an error.
struct AiResponse {
    HttpResponse http = {};
    Json body = {};  // null if it isn't JSON
    std::optional<AiError> error = {};
    // that the provider asks to wait before the next request
    std::optional<std::chrono::milliseconds> retryAfter = {};
};

/// A request to a provider with the learner's API key.
struct AiRequest {
    AiProvider provider;
    QString key;
    QByteArray body;  // JSON
    std::stop_token stop = {};
    int retries = 2;  // if the provider is overloaded; connection errors are only retried once
    qsizetype maxResponseSize = 128 << 10;
    std::function<void(const QByteArray &)> onData = nullptr;
};

/// Never throws. The result is undefined after a cancellation.
Task<AiResponse> sendAiRequest(Session &session, AiRequest request);
