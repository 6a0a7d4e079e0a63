#pragma once
#include "ai_error.h"
#include "core/http/http.h"

class Session;

/// What a provider answered, or why it didn't.
struct AiResponse {
    HttpResponse http = {};
    Json body = {};  // null when it is no JSON
    std::optional<AiError> error = {};
};

/// A request to one of the providers, with the learner's key.
struct AiRequest {
    AiProvider provider;
    QString key;
    QByteArray body;  // JSON
    std::stop_token stop = {};
    int retries = 2;  // when the provider is busy, or once when it isn't reached
    qsizetype maxResponseSize = 128 << 10;
    std::function<void(const QByteArray &)> hear = nullptr;
};

/// Asks a provider. Never fails. Whoever stops it gets an answer that means nothing.
Task<AiResponse> sendAiRequest(Session &session, AiRequest request);
