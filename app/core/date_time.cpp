#include "date_time.h"
#include <atomic>
#include <ctime>

using namespace std::chrono;

static Moment deviceTime() { return floor<microseconds>(system_clock::now()); }

/// Time since boot. Unlike the system clock nobody can set it, and it includes suspend.
static microseconds sinceStart() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return floor<microseconds>(seconds(time.tv_sec) + nanoseconds(time.tv_nsec));
}

/// Time of boot, or 0 until the server has told the time. The system clock may be changed later.
static std::atomic<microseconds> started;

Moment momentNow() {
    const microseconds start = started;
    return start == 0us ? deviceTime() : Moment(start + sinceStart());
}

void syncClock(Moment right) {
    const auto isRight = [&](Moment time) { return abs(time - right) < clockTolerance; };
    if (started.load() != 0us && isRight(momentNow())) return;
    const Moment time = isRight(deviceTime()) ? deviceTime() : right;
    started = time.time_since_epoch() - sinceStart();
}

namespace {

/// Parses text from left to right, and remembers in `valid` whether all of it matched.
struct Scanner {
    std::string_view rest;
    bool valid = true;

    bool skip(std::string_view anyOf) {
        if (rest.empty() || anyOf.find(rest.front()) == anyOf.npos) return false;
        rest.remove_prefix(1);
        return true;
    }
    void expect(std::string_view anyOf) { valid = skip(anyOf) && valid; }
    int digit() {
        const int value = rest.empty() ? -1 : rest.front() - '0';
        expect("0123456789");
        return value;
    }
    int number(int digits, int limit) {
        int value = 0;
        while (valid && digits-- > 0) value = value * 10 + digit();
        valid = valid && value < limit;
        return value;
    }
    /// Fractional digits, truncated to microseconds.
    microseconds fraction() {
        int value = digit() * 100'000;
        for (int unit = 10'000; !rest.empty() && isdigit(uchar(rest.front())); unit /= 10)
            value += digit() * unit;
        return microseconds(value);
    }
};

}  // namespace

std::optional<DateTime> DateTime::fromText(std::string_view text) {
    Scanner in{text};
    const year y(in.number(4, 10'000));
    in.expect("-");
    const month m(in.number(2, 13));
    in.expect("-");
    const day d(in.number(2, 32));
    microseconds time{}, offset{};
    if (in.skip("T ")) {
        time += hours(in.number(2, 24));
        if (in.skip(":")) time += minutes(in.number(2, 60));
        if (in.skip(":")) time += seconds(in.number(2, 60));
        if (in.skip(".,")) time += in.fraction();
    }
    const bool utc = !in.rest.empty();
    if (utc && !in.skip("Z")) {
        const int sign = in.skip("-") ? -1 : 1;
        if (sign > 0) in.expect("+");
        offset = sign * hours(in.number(2, 24));
        if (in.skip(":") || !in.rest.empty()) offset += sign * minutes(in.number(2, 60));
    }
    if (!in.valid || !in.rest.empty() || !(y / m / d).ok()) return {};
    DateTime result(sys_days(y / m / d) + time - offset);
    result.utc_ = utc;
    return result;
}

Moment DateTime::moment() const {
    if (utc_) return clock_;
    const auto ms = floor<milliseconds>(clock_);
    const QDateTime shown = QDateTime::fromMSecsSinceEpoch(ms.time_since_epoch().count(), Qt::UTC);
    return Moment(milliseconds(QDateTime(shown.date(), shown.time()).toMSecsSinceEpoch())) +
        (clock_ - ms);
}

QDateTime DateTime::local() const {
    return QDateTime::fromMSecsSinceEpoch(floor<milliseconds>(moment()).time_since_epoch().count());
}

std::string DateTime::text() const {
    const hh_mm_ss time(clock_ - floor<days>(clock_));
    const auto fraction = time.subseconds().count();
    const auto day = date();
    return QString::asprintf(fraction % 1000 ? "%04d-%02u-%02uT%02d:%02d:%02d.%06d%s"
                                             : "%04d-%02u-%02uT%02d:%02d:%02d.%03d%s",
        int(day.year()), unsigned(day.month()), unsigned(day.day()), int(time.hours().count()),
        int(time.minutes().count()), int(time.seconds().count()),
        int(fraction % 1000 ? fraction : fraction / 1000), utc_ ? "Z" : "")
        .toStdString();
}

QString localDateString(std::chrono::year_month_day date) {
    return QString::asprintf(
        "%04d-%02u-%02u", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}
