#pragma once
#include "core/http/http.h"

class QTcpServer;
class QTcpSocket;
class QUrl;

/// Endpoints and client of Google's OAuth 2.0.
struct GoogleEndpoints {
    QByteArray consent = "https://accounts.google.com/o/oauth2/v2/auth",
               token = "https://oauth2.googleapis.com/token";
    // client ID
    QByteArray client;
    std::function<bool(const QUrl &)> openBrowser;
    std::chrono::milliseconds timeout = std::chrono::minutes(2);
};

/// Sign-in with Google: the OAuth authorization code flow with PKCE, in the browser, with a
/// redirect to a local port.
class GoogleAuth : public QObject {
public:
    explicit GoogleAuth(HttpClient &web, GoogleEndpoints pages)
        : web_(web), pages_(std::move(pages)) {}
    /// Returns the ID token, or nothing if the user cancels. Starting again cancels the previous
    /// attempt.
    Task<std::optional<QString>> signIn() { return signIn(runs_.start()); }

private:
    Task<std::optional<QString>> signIn(Run);
    /// Waits for the redirect and returns the authorization code, or nothing if access was denied.
    /// Ignores requests with another `state`.
    Task<std::optional<QString>> codeFrom(std::shared_ptr<QTcpServer> server, QString state);
    Task<QString> tokenFor(QString code, QByteArray redirectUri, QByteArray codeVerifier);

    HttpClient &web_;
    const GoogleEndpoints pages_;
    LatestOnly runs_;
};
