#pragma once
#include "study_progress.h"
#include <QString>

/// A date as it travels: "2026-03-07".
QString localDateString(std::chrono::year_month_day date);

/// The study day of a moment. It begins `start` after midnight in Japan and Korea, wherever the
/// device is.
QString studyDayOf(Moment moment, std::chrono::minutes start);
