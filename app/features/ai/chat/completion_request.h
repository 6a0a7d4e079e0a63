#pragma once
#include "ai_error.h"
#include "core/task.h"

class Session;

/// A single completion, possibly as JSON. Conversations use `ChatEngine`.
struct CompletionRequest {
    /// JSON schema for the response.
    struct Schema {
        std::string name;
        Json json;
    };
    AiModel model;
    QString instruction = {};
    QString text = {};    // prompt
    QByteArray png = {};  // or an image
    std::optional<Schema> schema = {};
    int maxTokens = 16;
    std::string effort = "low";
    std::optional<QString> key = {};  // replaces the stored API key
    int retries = 2;
    std::stop_token stop = {};
};

struct CompletionResult {
    std::string text = {};
    Json json = {};  // parsed `text`, if a schema was given
    // `streamInterrupted` if the response is incomplete, `streamMalformed` if it doesn't match the
    // schema
    std::optional<AiError> error = {};
    std::optional<std::chrono::milliseconds> retryAfter = {};  // as in `AiResponse`
};

/// Never throws. The result is undefined after a cancellation.
Task<CompletionResult> requestCompletion(Session &session, CompletionRequest question);
