#pragma once
#include "core/http/http.h"

/// Fake HTTP client that records requests and responds at once.
class FakeHttp : public HttpClient {
public:
    QList<HttpRequest> requests;
    std::function<HttpResponse(const HttpRequest &)> answer = [](auto &) {
        return HttpResponse{200};
    };

    Task<HttpResponse> send(HttpRequest request) override {
        requests += request;
        co_return answer(request);
    }
};
