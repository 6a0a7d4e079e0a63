#pragma once
#include "data/api/account_api.h"
#include "l10n/app_locale.h"

/// Replaces the server during the tours of the manual, with a fixed set of words. Never uses the
/// network, and allows no changes.
class DemoServer : public HttpClient {
public:
    static constexpr auto address = "http://demonstration.invalid";

    /// All data belongs to `learner`, in the given language.
    DemoServer(const AuthUserResponse &learner, AppLocale language);
    Task<HttpResponse> send(HttpRequest request) override;

private:
    const QHash<QByteArray, QByteArray> bodies_;  // by method and path
};
