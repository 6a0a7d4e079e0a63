/*
 * Asks a model a single question and returns the finished answer. The key comes from the question
 * or else from storage, the body is built on another thread, and a missing key or a failed request
 * ends the function early with the error in the answer.
 */
#include "brief_question.h"
#include "ask_once.h"
#include "byok_key_storage.h"
#include "core/background.h"
#include "provider_api.h"
#include "session.h"

Task<BriefAnswer> askBriefly(Session &session, BriefQuestion question) {
    const AiProvider provider = providerOf(question.model);
    const ProviderApi &api = apiOf(provider);
    if (!question.key) question.key = co_await session.the<ByokKeyStorage>().read(provider);
    // Reading the key takes time, so a stop is checked before a missing key is reported.
    if (question.stop.stop_requested()) co_return BriefAnswer();
    if (!question.key) co_return BriefAnswer{.error = AiError::keyMissing};
    const QByteArray body =
        co_await inBackground([&api, question] { return jsonText(api.body(question)); });
    const AiAnswer answered = co_await askOnce(session,
        {.provider = provider,
            .key = *question.key,
            .body = body,
            .stop = question.stop,
            .retries = question.retries});
    if (answered.error) co_return BriefAnswer{.error = answered.error};
    BriefAnswer answer = api.briefAnswer(answered.body);
    if (answer.error || !question.form) co_return answer;
    // With a form, the text must be JSON. If it doesn't parse, the answer keeps its text but gets
    // an error.
    try {
        answer.json = parseJson(QByteArray::fromStdString(answer.text));
    } catch (const JsonError &) { answer.error = AiError::streamMalformed; }
    co_return answer;
}
