#include "key_check.h"
#include "features/ai/chat/completion_request.h"
#include "session.h"

Task<std::optional<InferFailure>> checkKey(
    Session &session, AiProvider provider, QString key, std::stop_token stop) {
    const CompletionResult answer = co_await requestCompletion(session,
        {.model = smallModel(provider),
            .text = "ping",
            .effort = provider == AiProvider::openai ? "none" : "low",
            .key = key,
            .retries = 0,
            .stop = stop});
    // the key works, even if the response is unusable
    const bool replied = !answer.error || answer.error == AiError::streamInterrupted ||
        answer.error == AiError::refused;
    co_return replied ? std::nullopt : std::optional(failureOf(*answer.error));
}
