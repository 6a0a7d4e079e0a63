#pragma once
#include "devserver/core/call.h"

namespace dev {

/// Something that a learner tells the maker. Empty texts are left out.
struct Report {
    const char *kind;
    std::string subject = {}, reading = {}, detail = {}, note = {};
};

/// Puts it into the learner's history.
Response report(const Call &call, const Report &report);

}  // namespace dev
