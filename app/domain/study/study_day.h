#pragma once
#include "study_progress.h"
#include <QString>

/// The study day of a moment. It begins `start` after midnight in Japan and Korea, wherever the
/// device is.
QString studyDayOf(Moment moment, std::chrono::minutes start);
