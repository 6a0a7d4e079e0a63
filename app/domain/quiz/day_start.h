#pragma once
#include "core/date_time.h"
#include "data/repositories/chosen_day_start.h"

/// The start of the study day on the learner's clock, such as "09:00". That stays the same when
/// summer time begins or ends.
inline QString localDayStart(const QuizSettingsResponse &settings) {
    const QTime inKorea(settings.notificationHour, settings.notificationMinute);
    return inKorea.addSecs(DateTime::now().local().offsetFromUtc() - 9 * 3600).toString("HH:mm");
}

/// The start for new learners, relative to midnight in UTC+9 too: 9 o'clock where they are. West of
/// New York that is the next day in Korea, whose date their study days would have. They start
/// earlier.
inline std::chrono::minutes usualDayStart(std::chrono::seconds utcOffset) {
    using namespace std::chrono;
    return std::min<minutes>(9h + 9h - duration_cast<minutes>(utcOffset), 23h);
}
