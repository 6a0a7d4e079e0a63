#pragma once
#include "study_progress.h"
#include <QString>

/// The study day at a moment. It starts `start` after midnight in UTC+9, regardless of the device's
/// time zone.
QString studyDayOf(Moment moment, std::chrono::minutes start);
/// The number of study days from one moment to another.
int studyDaysBetween(Moment from, Moment to, std::chrono::minutes start);
/// When the next study day begins.
Moment nextStudyDay(Moment now, std::chrono::minutes start);
