#pragma once
#include "http.h"

/// Carries requests with libcurl. It lives in a library of its own, since libcurl brings two dozen
/// others along.
class HttpTransport {
public:
    virtual ~HttpTransport() = default;
    virtual Task<HttpResponse> take(HttpRequest request) = 0;
};
