#include "key_check.h"
#include "ask_once.h"
#include "provider_api.h"
#include "session.h"

static Json pingTo(AiProvider provider) {
    const std::string model = wireName(smallModel(provider)).toStdString();
    if (provider == AiProvider::openai)
        return {{"model", model}, {"input", "ping"}, {"reasoning", {{"effort", "none"}}},
            {"max_output_tokens", 16}, {"store", false}};
    return {{"model", model}, {"max_tokens", 16}, {"output_config", {{"effort", "low"}}},
        {"messages", Json::array({{{"role", "user"}, {"content", "ping"}}})}};
}

/// Even one that ended at its limit.
static bool isReply(AiProvider provider, const Json &answer) {
    if (provider == AiProvider::claude) return entryOf(answer, "type") == "message";
    return entryOf(answer, "status") == "completed" || entryOf(answer, "status") == "incomplete";
}

Task<std::optional<InferFailure>> checkKey(
    Session &session, AiProvider provider, QString key, std::stop_token stop) {
    const AiAnswer answer = co_await askOnce(session,
        {.provider = provider,
            .key = key,
            .body = jsonText(pingTo(provider)),
            .stop = stop,
            .retries = 0});
    if (answer.error) co_return failureOf(*answer.error);
    if (isReply(provider, answer.body)) co_return std::nullopt;
    const Json &error = entryOf(answer.body, "error");
    co_return error.is_object() ? failureOf(apiOf(provider).interruption(error))
                                : InferFailure::engineFailed;
}
