#pragma once
#include "cookie_jar.h"
#include "core/http/http.h"
#include "core/waiting.h"

/// HTTP client of our server. Adds the session's cookies, refreshes an expired session, and retries
/// reads after transient failures.
class HttpStack : public HttpClient {
public:
    using Wait = std::function<Task<bool>(QObject &owner, std::chrono::milliseconds time)>;

    /// `expired` is called when the server refuses to refresh the session, and told whether that is
    /// because the account was deleted.
    HttpStack(
        HttpClient &transport, SecureStore &secrets, const Preferences &preferences,
        const QString &folder, QByteArray server, const QString &version,
        std::function<void(bool accountDeleted)> expired,
        Wait wait = [](QObject &owner, auto time) { return pause(owner, time); });

    Task<HttpResponse> send(HttpRequest request) override;
    /// Whether a session is stored. Doesn't need the keychain.
    bool hasSession() const { return jar_.holdsSession(); }
    /// Whether requests are waiting for the keychain.
    bool isOpening() const { return jar_.isOpening(); }
    /// Lets requests continue without the keychain.
    void stopWaiting() { jar_.stopWaiting(); }
    /// The next start doesn't restore the current session.
    Task<> dontRestore() { return jar_.dontRestore(); }
    /// Deletes the local session. Cancels its running requests, except for the logout.
    Task<> forgetSession();

private:
    using Session = CookieJar::Session;
    enum class Renewal { Renewed, Rejected, Unreachable };
    Task<HttpResponse> exchange(HttpRequest request, Session session);
    Task<Renewal> renewal(Session session);
    Task<Renewal> renew(Session session);

    HttpClient &transport_;
    CookieJar jar_;
    const QByteArray server_;
    const HttpRequest::Headers fixedHeaders_;
    const std::function<void(bool accountDeleted)> expired_;
    const Wait wait_;
    // for the current session, shared by all requests that wait for it
    std::optional<Task<Renewal>> renewal_;
    int renewals_ = 0;
};
