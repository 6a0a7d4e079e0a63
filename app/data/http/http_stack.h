#pragma once
#include "cookie_jar.h"
#include "core/http/http.h"

/// Carries every request to the maker's server: with the learner's session, which renews itself,
/// and again where reading failed by chance.
class HttpStack : public HttpClient {
public:
    using Wait = std::function<Task<bool>(QObject &owner, std::chrono::milliseconds time)>;

    /// `expired` hears when the server refused to renew the session.
    HttpStack(
        HttpClient &transport, SecureStore &secrets, Preferences &preferences, QByteArray server,
        const QString &version, std::function<void()> expired,
        Wait wait = [](QObject &owner, auto time) { return pause(owner, time); });

    Task<HttpResponse> send(HttpRequest request) override;
    /// Whether a learner may be signed in. It is known without the keychain.
    bool hasSession() const { return jar_.holdsSession(); }
    /// Whether requests wait for the keychain.
    bool isOpening() const { return jar_.isOpening(); }
    /// Lets somebody sign in while the keychain is silent.
    void waitNoLonger() { jar_.waitNoLonger(); }
    /// Ends the session on this device. Of what is still under way, only the signing out goes on:
    /// with the cookies of that session.
    Task<> forgetSession();

private:
    using Session = CookieJar::Session;
    enum class Renewal { Renewed, Rejected, Unreachable };
    /// What was tried for a request so far.
    struct Past {
        int retries = 0;
        bool renewed = false;
    };

    Task<HttpResponse> send(HttpRequest request, Session session, Past past);
    Task<HttpResponse> exchange(HttpRequest request, Session session);
    Task<Renewal> renewal(Session session);
    Task<Renewal> renew(Session session);

    HttpClient &transport_;
    CookieJar jar_;
    const QByteArray server_;
    const HttpRequest::Headers fixedHeaders_;
    const std::function<void()> expired_;
    const Wait wait_;
    // of the present session, shared by all who meet it expired
    std::optional<Task<Renewal>> renewal_;
};
