#include "study_day.h"

using namespace std::chrono_literals;

QString studyDayOf(Moment moment, std::chrono::minutes start) {
    return localDateString(std::chrono::floor<std::chrono::days>(moment + 9h - start));
}
