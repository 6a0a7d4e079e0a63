#pragma once
#include "core/http/http.h"

/// Stands in for the server: remembers what it is asked and answers at once.
class FakeHttp : public HttpClient {
public:
    QList<HttpRequest> requests;
    std::function<HttpAnswer(const HttpRequest &)> answer = [](auto &) { return HttpAnswer{200}; };

    Task<HttpAnswer> send(HttpRequest request) override {
        requests += request;
        co_return answer(request);
    }
};
