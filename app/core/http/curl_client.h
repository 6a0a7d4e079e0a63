#pragma once
#include "http.h"

class Courier;

/// Sends requests with libcurl. Only a GET may reach the server twice: anything else is sent once,
/// whatever the server does.
class CurlClient : public HttpClient {
public:
    Task<HttpAnswer> send(HttpRequest request) override;
    void prepare() override;

private:
    Task<> hire();
    std::shared_ptr<Courier> courier_;
    std::optional<Task<>> hiring_;
};
