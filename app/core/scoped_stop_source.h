#pragma once
#include <stop_token>

/// Requests stop when it is destroyed: a member that cancels the requests and callbacks of its
/// owner.
struct ScopedStopSource : std::stop_source {
    ~ScopedStopSource() { request_stop(); }
};
