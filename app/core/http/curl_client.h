#pragma once
#include "http.h"

class HttpTransport;

/// HTTP client based on libcurl. Only a GET may be sent twice.
class CurlClient : public HttpClient {
public:
    Task<HttpResponse> send(HttpRequest request) override;
    void prepare() override;

private:
    Task<> loadTransport();
    std::shared_ptr<HttpTransport> transport_;
    std::optional<Task<>> loading_;
};
