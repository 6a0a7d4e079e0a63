#pragma once
#include "data/api/study_api.h"

/// The start of the study day, relative to midnight in UTC+9.
inline std::chrono::minutes dayStartOf(const QuizSettingsResponse &settings) {
    return std::chrono::minutes(60 * settings.notificationHour + settings.notificationMinute);
}
