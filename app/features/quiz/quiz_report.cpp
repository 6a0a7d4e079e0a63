#include "quiz_report.h"
#include "domain/quiz/accuracy.h"

QuizSessionReportStats QuizSessionReportStats::fromDailyStats(const DailyStatsResponse &day) {
    return {.reviewCount = day.reviewCount,
        .newCount = day.newCount,
        .againCount = day.againCount,
        .hardCount = day.hardCount,
        .goodCount = day.goodCount,
        .easyCount = day.easyCount,
        .masteredInSessionCount = day.masteredInSessionCount};
}

int QuizSessionReportStats::accuracy() const { return computeWeightedAccuracy(ratingsOf(*this)); }
