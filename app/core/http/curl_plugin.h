#pragma once
#include "http.h"

/// Interface of the plugin that contains libcurl, which has two dozen dependencies of its own.
class CurlPlugin {
public:
    virtual ~CurlPlugin() = default;
    virtual Task<HttpResponse> send(HttpRequest request) = 0;
};
