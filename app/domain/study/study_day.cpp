#include "study_day.h"

using namespace std::chrono_literals;

QString localDateString(std::chrono::year_month_day date) {
    return QString::asprintf(
        "%04d-%02u-%02u", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

QString studyDayOf(Moment moment, std::chrono::minutes start) {
    return localDateString(std::chrono::floor<std::chrono::days>(moment + 9h - start));
}
