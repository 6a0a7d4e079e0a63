/*
 * Shifts moments so that study days begin at midnight, then works with whole days.
 */
#include "study_day.h"

using namespace std::chrono_literals;

static std::chrono::sys_days dayOf(Moment moment, std::chrono::minutes start) {
    // With a start of 4 h, 18:30 UTC is 03:30 in UTC+9 and still belongs to the day before.
    return std::chrono::floor<std::chrono::days>(moment + 9h - start);
}

QString studyDayOf(Moment moment, std::chrono::minutes start) {
    return localDateString(dayOf(moment, start));
}

int studyDaysBetween(Moment from, Moment to, std::chrono::minutes start) {
    return int((dayOf(to, start) - dayOf(from, start)).count());
}

Moment nextStudyDay(Moment now, std::chrono::minutes start) {
    return dayOf(now, start) + std::chrono::days(1) + start - 9h;
}
