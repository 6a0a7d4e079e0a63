#include "demo_server.h"
#include "demo_data.h"

DemoServer::DemoServer(const AuthUserResponse &learner, AppLocale language)
    : bodies_(demoData(learner, language)) {}

/// Changes fail as if offline. So their callers keep the data, which they might delete after
/// another response.
Task<HttpResponse> DemoServer::send(HttpRequest request) {
    const QByteArray path =
        request.path.startsWith(address) ? request.path.sliced(qstrlen(address)) : request.path;
    const auto found = bodies_.constFind(request.method + " " + path.split('?')[0]);
    if (found != bodies_.cend())
        co_return HttpResponse{200, {{"content-type", "application/json"}}, *found};
    if (request.method == "GET") throw HttpFailure({.status = 404, .body = "{}"});
    throw HttpFailure(HttpFailure::ConnectionError,
        ("the tour is read-only: " + request.method + " " + path).toStdString());
}
