#pragma once
#include "http.h"

class CurlPlugin;

/// HTTP client based on libcurl. Only a GET may be sent twice.
class CurlClient : public HttpClient {
public:
    Task<HttpResponse> send(HttpRequest request) override;
    void prepare() override;

private:
    Task<> loadPlugin();
    std::shared_ptr<CurlPlugin> plugin_;
    std::optional<Task<>> loading_;
};
