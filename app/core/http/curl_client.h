#pragma once
#include "http.h"

class HttpTransport;

/// Sends requests with libcurl. Only a GET may reach the server twice: anything else is sent once,
/// whatever the server does.
class CurlClient : public HttpClient {
public:
    Task<HttpResponse> send(HttpRequest request) override;
    void prepare() override;

private:
    Task<> loadTransport();
    std::shared_ptr<HttpTransport> transport_;
    std::optional<Task<>> hiring_;
};
