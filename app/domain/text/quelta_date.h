#pragma once
#include "core/date_time.h"

/// A day as the application writes it, "2026. 3. 7.", where the device is. Without a moment "-".
inline QString formatQueltaDate(const std::optional<DateTime> &moment) {
    return moment ? moment->local().toString("yyyy. M. d.") : "-";
}
