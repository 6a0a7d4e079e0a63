/*
 * Sends a request to a provider and repeats it after failures that may pass soon. sendAiRequest()
 * builds the HTTP request once and sends it in a loop. A failure thrown by the client is turned
 * into an AiError by errorOf(), and pauseBefore() decides from that error and the number of the
 * retry whether to wait and try again. The caller gets the last error in the response.
 */
#include "ai_request.h"
#include "config/env.h"
#include "core/waiting.h"
#include "provider_api.h"
#include "session.h"
#include <QRandomGenerator>

using namespace std::chrono;
using namespace std::chrono_literals;

/// The flavour `local` uses the emulation of the development server.
static QByteArray addressOf(AiProvider provider, const QByteArray &server) {
    if (Env::resolveFlavor() == AppFlavor::local)
        return server + "/" + wireName(provider).toLatin1() + "/v1";
    return provider == AiProvider::openai ? "https://api.openai.com/v1"
                                          : "https://api.anthropic.com/v1";
}

static std::optional<milliseconds> retryAfter(const HttpResponse &answer) {
    bool known = false;
    // A date, which HTTP also allows here, doesn't parse as a number and counts as no advice. The
    // cap of 1e6 seconds below keeps the conversion to milliseconds in range.
    const double wait = answer.header("retry-after").trimmed().toDouble(&known);
    if (!known || !std::isfinite(wait) || wait < 0) return {};
    return milliseconds(qRound64(std::min(wait, 1e6) * 1000));
}

/// The delay before the next retry, or nothing if there is none.
static std::optional<milliseconds> pauseBefore(
    int retry, AiError error, std::optional<milliseconds> asked) {
    // Varies the delay by up to 20% either way, so that clients don't all retry at once: 1000
    // becomes 800 to 1200 ms.
    const auto about = [](double time) {
        return milliseconds(
            qRound64(time * (0.8 + 0.4 * QRandomGenerator::global()->generateDouble())));
    };
    if (error == AiError::network) return retry == 1 ? std::optional(about(1000)) : std::nullopt;
    if ((error != AiError::rateLimited && error != AiError::unavailable) || retry > 2) return {};
    // If the provider asks for more than 10 s, the error is returned at once instead.
    if (asked) return *asked <= 10s ? asked : std::nullopt;
    return about(retry == 1 ? 1000 : 3000);
}

static Json bodyOf(const HttpResponse &answer) {
    try {
        return parseJson(answer.body);
    } catch (const JsonError &) { return {}; }
}

/// Filters, proxies and captive portals use the same statuses, but only the provider knows what is
/// wrong with a key, account or model, and says so in JSON.
static AiError errorOf(const HttpResponse &answer, const ProviderApi &api) {
    const Json body = bodyOf(answer);
    const Json &error = entryOf(body, "error");
    const AiError read = api.httpError(answer.status, error);
    // Without an error object, a status read as permission becomes network, which is retried once,
    // while rateLimited stays as it is.
    if (error.is_object()) return read;
    switch (read) {
    case AiError::auth:
    case AiError::permission:
    case AiError::billing:
    case AiError::modelUnavailable:
    case AiError::unexpected: return AiError::network;
    default: return read;
    }
}

static AiError errorOf(const HttpFailure &failure, const ProviderApi &api, bool heard) {
    switch (failure.kind) {
    case HttpFailure::BadResponse: return errorOf(*failure.answer, api);
    case HttpFailure::ReceiveTimeout: return AiError::timeout;
    // Once a chunk has arrived, a lost connection isn't retried, since pauseBefore() has no delay
    // for streamInterrupted. Another request would pass the start of the reply to onData again.
    default: return heard ? AiError::streamInterrupted : AiError::network;
    }
}

Task<AiResponse> sendAiRequest(Session &session, AiRequest request) {
    const ProviderApi &api = apiOf(request.provider);
    bool heard = false;
    HttpRequest http{.method = "POST",
        .path = addressOf(request.provider, session.platform.server) + api.path(),
        .json = request.body,
        .headers = api.headers(request.key.toUtf8()),
        .receiveTimeout = 45s,
        .maxBodySize = request.maxResponseSize,
        .stop = request.stop};
    if (request.onData)
        http.onData = [&](const QByteArray &piece) {
            heard = true;
            request.onData(piece);
        };
    for (int retry = 1;; ++retry) {
        AiResponse answer;
        // Carries the delay out of the handler, because C++ doesn't allow co_await in a catch
        // block.
        std::optional<milliseconds> wait;
        try {
            answer.http = co_await session.platform.web->send(http);
            answer.body = bodyOf(answer.http);
            if (answer.http.header("content-type").startsWith("text/html"))
                answer.error = AiError::network;  // a captive portal
            co_return answer;
        } catch (const HttpFailure &failure) {
            answer.error = errorOf(failure, api, heard);
            if (failure.answer) answer.retryAfter = retryAfter(*failure.answer);
            // Retries count from 1, so the default of 2 allows three requests in total.
            if (retry <= request.retries)
                wait = pauseBefore(retry, *answer.error, answer.retryAfter);
        }
        if (!wait) co_return answer;
        const bool goesOn = co_await pause(session, *wait, request.stop);
        if (!goesOn) co_return answer;
    }
}
