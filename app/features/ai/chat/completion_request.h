#pragma once
#include "ai_error.h"
#include "core/task.h"

class Session;

/// A question that a model answers at once, such as in a given form. Conversations are the
/// business of the `ChatEngine`.
struct CompletionRequest {
    /// The form of the answer, a JSON schema.
    struct Form {
        std::string name;
        Json schema;
    };
    AiModel model;
    QString instruction = {};
    QString text = {};    // what is asked, or
    QByteArray png = {};  // a picture
    std::optional<Form> form = {};
    int maxTokens = 16;
    std::string effort = "low";
    std::optional<QString> key = {};  // in place of the one that is kept
    int retries = 2;
    std::stop_token stop = {};
};

struct CompletionResult {
    std::string text = {};
    Json json = {};  // the same in the form that was asked for
    // why there is none: `streamInterrupted` when it isn't whole, `streamMalformed` when it is of
    // another form
    std::optional<AiError> error = {};
};

/// Never fails. Whoever stops it gets an answer that means nothing.
Task<CompletionResult> requestCompletion(Session &session, CompletionRequest question);
