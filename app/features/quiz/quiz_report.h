#pragma once
#include "core/value.h"
#include "data/api/study_api.h"

/// Results of a study day.
struct QuizSessionReportStats {
    VALUE(QuizSessionReportStats)
    QML_VALUE_TYPE(quizSessionReportStats)
    FIELD(int, reviewCount) = 0;  // reviews of words that were not new
    FIELD(int, newCount) = 0;
    FIELD(int, againCount) = 0;
    FIELD(int, hardCount) = 0;
    FIELD(int, goodCount) = 0;
    FIELD(int, easyCount) = 0;
    FIELD(int, masteredInSessionCount) = 0;
    Q_PROPERTY(int accuracy READ accuracy FINAL)

    /// Weighted average, from 0 to 100.
    int accuracy() const;
};
