#pragma once
#include "http.h"

/// Sends requests with libcurl. Only a GET may reach the server twice: anything else is sent once, whatever the server does.
class CurlClient : public HttpClient {
public:
    CurlClient();
    ~CurlClient() override;
    Task<HttpAnswer> send(HttpRequest request) override;

private:
    class Courier;
    std::unique_ptr<Courier> courier_;  // comes with the first request
};
