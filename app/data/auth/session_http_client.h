#pragma once
#include "auth_controller.h"
#include "data/http/http_stack.h"

/// HTTP client of a session. Tells the server the language of the interface, for which many
/// operations have no parameter. While the session is expired, requests are queued until the same
/// user has signed in again.
class SessionHttpClient : public HttpClient {
public:
    SessionHttpClient(
        HttpStack &http, const AuthController &auth, std::function<QString()> language);
    Task<HttpResponse> send(HttpRequest request) override;

private:
    bool isActive() const { return auth_.userId() == userId_ && http_.hasSession(); }

    HttpStack &http_;
    const AuthController &auth_;
    const QString userId_;
    const std::function<QString()> language_;
    int signIns_ = 0;
    std::unique_ptr<Promise<bool>> signedIn_ = std::make_unique<Promise<bool>>();
};
