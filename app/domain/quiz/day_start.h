#pragma once
#include "data/api/study_api.h"
#include <QDateTime>

/// The start of the study day, relative to midnight in UTC+9.
inline std::chrono::minutes dayStartOf(const QuizSettingsResponse &settings) {
    return std::chrono::minutes(60 * settings.notificationHour + settings.notificationMinute);
}

/// The same on the learner's clock, such as "09:00".
inline QString localDayStart(const QuizSettingsResponse &settings) {
    const QTime inKorea(settings.notificationHour, settings.notificationMinute);
    return QDateTime(QDate::currentDate(), inKorea, Qt::OffsetFromUTC, 9 * 3600)
        .toLocalTime()
        .toString("HH:mm");
}

/// The start for new learners, relative to midnight in UTC+9 too: 9 o'clock where they are. West of
/// New York that is the next day in Korea, whose date their study days would have. They start
/// earlier.
inline std::chrono::minutes usualDayStart(std::chrono::seconds utcOffset) {
    using namespace std::chrono;
    return std::min<minutes>(9h + 9h - duration_cast<minutes>(utcOffset), 23h);
}
