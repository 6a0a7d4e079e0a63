/*
 * Translates a provider's errors into broader kinds, and pairs each kind with a code for the log.
 * Several errors share a kind, but the code keeps them apart: a broken stream and a failed
 * connection are both InferFailure::network, yet give "openai.stream_interrupted" and
 * "openai.network".
 */
#include "ai_error.h"

InferFailure failureOf(AiError error) {
    switch (error) {
    case AiError::keyMissing: return InferFailure::keyMissing;
    case AiError::auth: return InferFailure::authRejected;
    case AiError::region: return InferFailure::regionUnsupported;
    case AiError::permission: return InferFailure::permissionDenied;
    case AiError::modelUnavailable: return InferFailure::modelUnavailable;
    case AiError::billing: return InferFailure::quotaExhausted;
    case AiError::rateLimited: return InferFailure::rateLimited;
    case AiError::unavailable: return InferFailure::overloaded;
    case AiError::network:
    case AiError::streamInterrupted: return InferFailure::network;
    case AiError::inputTooLarge: return InferFailure::contextOverflow;
    case AiError::badRequest: return InferFailure::badRequest;
    case AiError::timeout: return InferFailure::timeout;
    case AiError::refused:
    case AiError::contentFiltered: return InferFailure::contentFiltered;
    case AiError::attachmentRejected: return InferFailure::attachmentRejected;
    case AiError::unexpected:
    // Errors without a kind of their own leave the switch. As it has no default case, compilers
    // can warn about an enumerator that isn't handled.
    case AiError::streamMalformed: break;
    }
    return InferFailure::engineFailed;
}

InferError errorOf(AiProvider provider, AiError error) {
    return {wireName(provider) + "." + wireName(error), failureOf(error)};
}
