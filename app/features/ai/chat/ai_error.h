#pragma once
#include "chat_turn.h"

/// Errors of a provider, with their names in the log.
enum class AiError {
    keyMissing,
    auth,
    region,
    permission,
    modelUnavailable,
    billing,
    rateLimited,
    unavailable,
    network,
    inputTooLarge,
    badRequest,
    unexpected,
    timeout,
    streamInterrupted,
    streamMalformed,
    refused,
    contentFiltered,
    attachmentRejected,
};
WIRE_NAMES(AiError, "key_missing", "auth", "region", "permission", "model_unavailable", "billing",
    "rate_limited", "unavailable", "network", "input_too_large", "bad_request", "unexpected",
    "timeout", "stream_interrupted", "stream_malformed", "refused", "content_filtered",
    "attachment_rejected")

/// The kind of error that the learner sees.
InferFailure failureOf(AiError error);
InferError errorOf(AiProvider provider, AiError error);
