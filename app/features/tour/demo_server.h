#pragma once
#include "data/api/account_api.h"
#include "l10n/app_locale.h"

/// Stands in for the server during the tours of the manual, with the same few words for everybody.
/// It reaches nobody, and nothing can be changed.
class DemoServer : public HttpClient {
public:
    static constexpr auto address = "http://demonstration.invalid";

    /// All of it belongs to the learner, and can be read in their language.
    DemoServer(const AuthUserResponse &learner, AppLocale language);
    Task<HttpResponse> send(HttpRequest request) override;

private:
    const QHash<QByteArray, QByteArray> bodies_;  // by method and path
};
