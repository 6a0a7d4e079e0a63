#pragma once
#include "value.h"
#include <QDateTime>
#include <chrono>

using Moment = std::chrono::sys_time<std::chrono::microseconds>;
/// By the device's clock, unless that one is known to be wrong. The clock's own times are finer,
/// and too narrow for dates that are far away.
Moment momentNow();
/// What a clock shows that is right. A word that was rated by a wrong one comes back years too
/// late.
void syncClock(Moment right);

/// A date as it travels: "2026-03-07".
QString localDateString(std::chrono::year_month_day date);

/// A date and time as it travels: what a clock shows, in UTC or wherever the device is. Exact to
/// the microsecond.
class DateTime {
    Q_GADGET
    QML_VALUE_TYPE(dateTime)
    Q_PROPERTY(QDateTime local READ local FINAL)
public:
    DateTime() = default;
    DateTime(Moment moment) : clock_(moment) {}
    static DateTime now() { return momentNow(); }
    /// Reads ISO-8601 text such as "2026-03-07", "2026-03-07T09:00:00.5Z" or "2026-03-07
    /// 09:00+09:00".
    static std::optional<DateTime> fromText(std::string_view text);
    bool operator==(const DateTime &) const = default;

    Moment moment() const;
    /// The date that the clock shows, whatever the time zone of the device.
    std::chrono::year_month_day date() const {
        return std::chrono::floor<std::chrono::days>(clock_);
    }
    /// The date and time where the device is, to the millisecond.
    QDateTime local() const;
    /// "2026-03-07T09:00:00.000Z", without the letter when it is local time.
    std::string text() const;

private:
    Moment clock_;  // what the clock shows, as if it were in UTC
    bool utc_ = true;
};
