#pragma once
#include "core/date_time.h"

/// Formats a local date as "2026. 3. 7.", or "-" if there is none.
inline QString formatQueltaDate(const std::optional<DateTime> &moment) {
    return moment ? moment->local().toString("yyyy. M. d.") : "-";
}
