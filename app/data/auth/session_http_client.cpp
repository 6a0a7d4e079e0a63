#include "session_http_client.h"
#include <QEventLoopLocker>

SessionHttpClient::SessionHttpClient(
    HttpStack &http, const AuthController &auth, std::function<QString()> language)
    : http_(http), auth_(auth), userId_(auth.userId()), language_(std::move(language)) {
    connect(&auth, &AuthController::changed, this, [this] {
        if (!isActive()) return;
        ++signIns_;
        std::exchange(signedIn_, std::make_unique<Promise<bool>>())->set(true);
    });
}

/// Requests that failed because the session had expired had no effect, so they are safe to repeat.
Task<HttpResponse> SessionHttpClient::send(HttpRequest request) {
    request.headers.append({"Accept-Language", language_().toLatin1()});
    for (;;) {
        while (!isActive()) co_await signedIn_->wait();
        const int session = signIns_;
        // completes a change before the program ends, even if the window is closed meanwhile
        std::optional<QEventLoopLocker> change;
        if (request.method != "GET") change.emplace();
        try {
            co_return co_await http_.send(request);
        } catch (const HttpFailure &failure) {
            const bool refused = failure.status() == 401 || failure.kind == HttpFailure::Cancelled;
            if (!refused || (isActive() && session == signIns_) || request.stop.stop_requested())
                throw;
        }
    }
}
