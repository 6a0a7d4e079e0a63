#include "quiz_report.h"
#include "domain/quiz/accuracy.h"

QuizSessionReportStats QuizSessionReportStats::fromDailyStats(const DailyStatsResponse &day) {
    return {day.reviewCount, day.newCount, day.againCount, day.hardCount, day.goodCount,
        day.easyCount, day.masteredInSessionCount};
}

int QuizSessionReportStats::accuracy() const {
    return computeWeightedAccuracy(
        {againCount, hardCount, goodCount, easyCount, masteredInSessionCount});
}
