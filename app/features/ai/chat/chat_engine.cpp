#include "chat_engine.h"
#include "ask_once.h"
#include "byok_key_storage.h"
#include "core/background.h"
#include "provider_api.h"
#include "session.h"

/// Three times what the longest reply takes, with all that its events repeat.
constexpr qsizetype largestStream = 16 << 20;

/// Only the first request of an ordinary question is worth repeating: later ones have called
/// something, or a search has run.
static bool isPlain(const ChatTurnRequest &question) {
    return !question.maxOutputTokens && !question.webSearch && !question.continuation &&
        question.messages.last().role == ChatRole::user;
}

/// A reply that reached its limit would do so again, and be paid for again.
static bool cameEmpty(const ChatReply &reply) {
    return !reply.error && reply.finishReason == ChatFinishReason::stop &&
        reply.text.trimmed().isEmpty();
}

Task<ChatReply> ChatEngine::ask(ChatTurnRequest question, Hear hear, std::stop_token stop) {
    const AiProvider provider = providerOf(model);
    const ProviderApi &api = apiOf(provider);
    const auto failed = [=](AiError error) { return ChatReply{.error = errorOf(provider, error)}; };
    if (!question.questionId()) co_return failed(AiError::unexpected);
    const auto key = co_await session_.the<ByokKeyStorage>().read(provider);
    if (stop.stop_requested()) co_return ChatReply();
    if (!key) co_return failed(AiError::keyMissing);
    const auto body = co_await inBackground([&api, question, model = model] {
        const auto json = api.body(question, model);
        return json ? jsonText(*json) : QByteArray();
    });
    if (body.isEmpty()) co_return failed(AiError::inputTooLarge);

    const AiRequest request{.provider = provider,
        .key = *key,
        .body = body,
        .stop = stop,
        .largestAnswer = largestStream};
    const ChatReply reply = co_await listen(request, api.reader(question), hear);
    const bool wentWrong = api.mayComeEmpty() && isPlain(question) && cameEmpty(reply);
    if (!wentWrong || stop.stop_requested()) co_return reply;
    co_return co_await listen(request, api.reader(question), hear);
}

Task<ChatReply> ChatEngine::listen(
    AiRequest request, std::shared_ptr<ReplyReader> reader, Hear hear) {
    std::stop_source end;  // the provider may keep the connection open after the last event
    const std::stop_callback stopped(request.stop, [&] { end.request_stop(); });
    SseDecoder decoder;
    const auto read = [&](const QList<SseEvent> &events) {
        const qsizetype known = reader->reply().text.size();
        for (const SseEvent &event : events) reader->take(event);
        if (reader->reply().text.size() > known) hear(reader->reply().text.sliced(known));
        if (reader->ended()) end.request_stop();
    };
    const std::stop_token stop = std::exchange(request.stop, end.get_token());
    request.hear = [&](const QByteArray &piece) { read(decoder.take(piece)); };
    const AiAnswer answer = co_await askOnce(session_, request);
    if (reader->ended() || stop.stop_requested()) co_return reader->reply();

    if (!answer.error) read(decoder.finish());
    const bool isStream = std::ranges::any_of(answer.http.headers, [](auto &header) {
        return !header.first.compare("content-type", Qt::CaseInsensitive) &&
            header.second.contains("text/event-stream");
    });
    reader->fail(
        answer.error.value_or(isStream ? AiError::streamInterrupted : AiError::unexpected));
    co_return reader->reply();
}
