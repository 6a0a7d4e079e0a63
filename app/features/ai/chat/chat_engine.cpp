#include "chat_engine.h"
#include "ai_request.h"
#include "core/background.h"
#include "features/ai/keys/byok_key_storage.h"
#include "provider_api.h"
#include "session.h"

/// three times the longest reply, including repetitions in its events
constexpr qsizetype largestStream = 16 << 20;

/// Only the first request of a normal question is repeated after an empty reply. Later ones already
/// had effects, such as a search.
static bool isPlain(const ChatTurnRequest &question) {
    return !question.maxOutputTokens && !question.webSearch && !question.continuation &&
        question.messages.last().role == ChatRole::user;
}

/// Not if it reached the length limit: a retry would do so again, at the same price.
static bool isEmptyReply(const ChatReply &reply) {
    return !reply.error && reply.finishReason == ChatFinishReason::stop &&
        reply.text.trimmed().isEmpty();
}

Task<ChatReply> ChatEngine::ask(
    ChatTurnRequest question, TextCallback onText, std::stop_token stop) {
    const AiProvider provider = providerOf(model);
    const ProviderApi &api = apiOf(provider);
    const auto failed = [=](AiError error) { return ChatReply{.error = errorOf(provider, error)}; };
    if (!question.questionId()) co_return failed(AiError::unexpected);
    const auto key = co_await session_.service<ByokKeyStorage>().read(provider);
    if (stop.stop_requested()) co_return ChatReply();
    if (!key) co_return failed(AiError::keyMissing);
    const auto body = co_await inBackground([&api, question, model = model] {
        const auto json = api.body(question, model);
        return json ? jsonBytes(*json) : QByteArray();
    });
    if (body.isEmpty()) co_return failed(AiError::inputTooLarge);

    const AiRequest request{.provider = provider,
        .key = *key,
        .body = body,
        .stop = stop,
        .maxResponseSize = largestStream};
    const ChatReply reply = co_await listen(request, api.reader(question), onText);
    const bool wentWrong = api.mayReturnEmpty() && isPlain(question) && isEmptyReply(reply);
    if (!wentWrong || stop.stop_requested()) co_return reply;
    co_return co_await listen(request, api.reader(question), onText);
}

/// A streaming reply. Events may be as long as the whole reply, so they are parsed on another
/// thread.
struct ChatEngine::Stream {
    std::shared_ptr<ReplyStreamParser> reader;
    // since the provider may keep the connection open after the last event
    std::stop_source end = {};
    QByteArray unread = {};
    bool whole = false;  // the stream has ended
    SseDecoder decoder = {};

    /// Parses a chunk and returns the new text.
    QString take(const QByteArray &piece) {
        const qsizetype known = reader->reply().text.size();
        for (const SseEvent &event : decoder.take(piece)) reader->take(event);
        if (whole)
            for (const SseEvent &event : decoder.finish()) reader->take(event);
        return reader->reply().text.sliced(known);
    }
};

Task<ChatReply> ChatEngine::listen(
    AiRequest request, std::shared_ptr<ReplyStreamParser> reader, TextCallback onText) {
    const auto stream = std::make_shared<Stream>(reader);
    const std::stop_token stop = std::exchange(request.stop, stream->end.get_token());
    const std::stop_callback stopped(stop, [&] { stream->end.request_stop(); });
    std::optional<Task<>> reading;
    // a chunk may arrive after this was destroyed
    request.onData = [&, self = QPointer(this)](const QByteArray &piece) {
        if (!self) return;
        stream->unread += piece;
        if (!reading || reading->settled()) reading = read(stream, onText);
    };
    const AiResponse answer = co_await sendAiRequest(session_, request);
    if (reading) co_await *reading;
    if (reader->ended() || stop.stop_requested()) co_return reader->reply();

    stream->whole = !answer.error;
    if (stream->whole) co_await read(stream, onText);
    const bool isStream = answer.http.header("content-type").contains("text/event-stream");
    reader->fail(
        answer.error.value_or(isStream ? AiError::streamInterrupted : AiError::unexpected));
    co_return reader->reply();
}

/// Chunks that arrive during the parsing are parsed together next.
Task<> ChatEngine::read(std::shared_ptr<Stream> stream, TextCallback onText) {
    do {
        const QByteArray piece = std::exchange(stream->unread, {});
        const QString said = co_await inBackground([stream, piece] { return stream->take(piece); });
        if (!said.isEmpty() && !stream->end.stop_requested()) onText(said);
        if (stream->reader->ended()) stream->end.request_stop();
    } while (!stream->unread.isEmpty() && !stream->end.stop_requested());
}
