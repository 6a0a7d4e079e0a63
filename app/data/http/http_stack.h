#pragma once
#include "cookie_jar.h"
#include "http.h"

/// Carries every request to the maker's server: with the learner's session, which renews itself, and again where reading failed by chance.
class HttpStack : public HttpClient {
public:
    using Wait = std::function<Task<bool>(QObject &owner, std::chrono::milliseconds time)>;

    /// `expired` hears when the server refused to renew the session.
    HttpStack(HttpClient &transport, SecureStore &secrets, QByteArray server, const QString &version, std::function<void()> expired, Wait wait = [](QObject &owner, auto time) { return pause(owner, time); });

    Task<HttpAnswer> send(HttpRequest request) override { return send(std::move(request), session_, {}); }
    /// Ends the session on this device. What is still under way belongs to nobody any more.
    Task<> forgetSession();

private:
    enum class Renewal { Renewed, Rejected, Unreachable };
    /// What was tried for a request so far.
    struct Past { int retries = 0; bool renewed = false; };

    Task<HttpAnswer> send(HttpRequest request, int session, Past past);
    Task<HttpAnswer> exchange(HttpRequest request, int session);
    Task<Renewal> renewal();
    Task<Renewal> renew(int session);

    HttpClient &transport_;
    CookieJar jar_;
    const QByteArray server_;
    const HttpRequest::Headers fixedHeaders_;
    const std::function<void()> expired_;
    const Wait wait_;
    int session_ = 0;                        // counts the sessions of this run
    std::optional<Task<Renewal>> renewal_;   // shared by all who meet an expired session
};
