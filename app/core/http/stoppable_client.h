#pragma once
#include "http.h"

/// Sends requests that `stop` cancels, with a timeout of their own if there is one.
class StoppableClient : public HttpClient {
public:
    StoppableClient(HttpClient &http, std::stop_token stop,
        std::optional<std::chrono::milliseconds> receiveTimeout = {})
        : http_(http), stop_(std::move(stop)), receiveTimeout_(receiveTimeout) {}
    Task<HttpResponse> send(HttpRequest request) override {
        request.stop = stop_;
        if (receiveTimeout_) request.receiveTimeout = *receiveTimeout_;
        return http_.send(std::move(request));
    }

private:
    HttpClient &http_;
    const std::stop_token stop_;
    const std::optional<std::chrono::milliseconds> receiveTimeout_;
};
