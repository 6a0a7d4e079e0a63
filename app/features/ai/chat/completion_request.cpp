#include "completion_request.h"
#include "ai_request.h"
#include "core/background.h"
#include "features/ai/keys/byok_key_storage.h"
#include "provider_api.h"
#include "session.h"

Task<CompletionResult> requestCompletion(Session &session, CompletionRequest question) {
    const AiProvider provider = providerOf(question.model);
    const ProviderApi &api = apiOf(provider);
    if (!question.key) question.key = co_await session.service<ByokKeyStorage>().read(provider);
    if (question.stop.stop_requested()) co_return CompletionResult();
    if (!question.key) co_return CompletionResult{.error = AiError::keyMissing};
    const QByteArray body =
        co_await inBackground([&api, question] { return jsonBytes(api.body(question)); });
    const AiResponse answered = co_await sendAiRequest(session,
        {.provider = provider,
            .key = *question.key,
            .body = body,
            .stop = question.stop,
            .retries = question.retries});
    if (answered.error)
        co_return CompletionResult{.error = answered.error, .retryAfter = answered.retryAfter};
    CompletionResult answer = api.parseCompletion(answered.body);
    if (answer.error || !question.schema) co_return answer;
    try {
        answer.json = parseJson(QByteArray::fromStdString(answer.text));
    } catch (const JsonError &) { answer.error = AiError::streamMalformed; }
    co_return answer;
}
