#pragma once
#include "value.h"
#include <QDateTime>
#include <chrono>

using Moment = std::chrono::sys_time<std::chrono::microseconds>;
/// The current time by the system clock at the first response of the server, or by the server's if
/// that differs much. In microseconds, since nanoseconds overflow for distant dates.
Moment momentNow();
/// By how much `momentNow` may differ from the server's time: the network may be slow.
constexpr std::chrono::minutes clockTolerance(5);
/// Corrects `momentNow` by the server's time: with a wrong clock, reviews would be scheduled years
/// off.
void syncClock(Moment right);

/// ISO-8601 date such as "2026-03-07".
QString localDateString(std::chrono::year_month_day date);

/// Date and time of the server's JSON, either in UTC or local. Precise to the microsecond.
class DateTime {
    Q_GADGET
    QML_VALUE_TYPE(dateTime)
    Q_PROPERTY(QDateTime local READ local FINAL)
public:
    DateTime() = default;
    DateTime(Moment moment) : clock_(moment) {}
    static DateTime now() { return momentNow(); }
    /// Parses ISO-8601 such as "2026-03-07", "2026-03-07T09:00:00.5Z" or "2026-03-07 09:00+09:00".
    static std::optional<DateTime> fromText(std::string_view text);
    bool operator==(const DateTime &) const = default;

    Moment moment() const;
    /// The date as written, without conversion to the device's time zone.
    std::chrono::year_month_day date() const {
        return std::chrono::floor<std::chrono::days>(clock_);
    }
    /// Converted to the device's time zone, in milliseconds.
    QDateTime local() const;
    /// ISO-8601 such as "2026-03-07T09:00:00.000Z"; without the "Z" if it is local.
    std::string text() const;

private:
    Moment clock_;  // the written date and time, as if in UTC
    bool utc_ = true;
};
