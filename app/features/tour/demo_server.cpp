#include "demo_server.h"
#include "demo_data.h"

DemoServer::DemoServer(const AuthUserResponse &learner, AppLocale language)
    : bodies_(demoData(learner, language)) {}

/// A change fails as if there were no network, so that whoever wants to make it keeps it: an answer
/// could make them forget it.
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
