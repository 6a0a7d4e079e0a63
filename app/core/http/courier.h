#pragma once
#include "http.h"

/// Carries requests with libcurl. It lives in a library of its own, since libcurl brings two dozen
/// others along.
class Courier {
public:
    virtual ~Courier() = default;
    virtual Task<HttpAnswer> take(HttpRequest request) = 0;
};
