#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Feedback of a learner. Empty texts are omitted.
struct Report {
    const char *kind;
    std::string subject = {}, reading = {}, detail = {}, note = {};
};

/// Adds it to the feedback history.
Response report(const Call &call, const Report &report);

}  // namespace dev
