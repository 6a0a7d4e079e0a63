#pragma once
#include "core/value.h"
#include "data/api/study_api.h"
#include "domain/study/memory_state.h"

/// Counts the rating of a word that had this progress until then.
void addRating(auto &stats, const StudyProgressResponse &before, Rating rating) {
    ++(before.cardState == 0 && before.reviewCount == 0 ? stats.newCount : stats.reviewCount);
    ++(rating == Rating::Again       ? stats.againCount
            : rating == Rating::Hard ? stats.hardCount
            : rating == Rating::Good ? stats.goodCount
                                     : stats.easyCount);
}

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
