#pragma once
#include "data/api/study_api.h"

/// A day in the charts.
struct StatsDay {
    VALUE(StatsDay)
    QML_VALUE_TYPE(statsDay)
    FIELD(QString, date);  // formatted as "3/7"
    FIELD(int, newCount);
    FIELD(int, reviewCount);
    FIELD(int, score);  // weighted average, from 0 to 100
};

/// Data for the statistics page.
struct QuizStatsData {
    VALUE(QuizStatsData)
    QML_VALUE_TYPE(quizStatsData)
    FIELD(int, totalReviewed) = 0;
    FIELD(int, streakDays) = 0;
    FIELD(int, masteredCount) = 0;
    FIELD(int, recentAccuracy) = 0;  // average of the latest seven study days
    FIELD(QList<StatsDay>, days);    // study days, the latest last
    // distance of the grid lines; four steps cover the maximum
    FIELD(int, activityStep) = 1;
    // new cards and reviews per day, relative to the height of the chart
    FIELD(QList<qreal>, activity);
    FIELD(QList<int>, ratings);  // number of Again, Hard, Good and Easy
    FIELD(int, learningCards) = 0;
    FIELD(int, reviewCards) = 0;
    FIELD(int, newCards) = 0;  // not studied yet

    void setDays(QList<DailyStatsResponse> stats);
    void setCards(const CardStateDistributionResponse &cards);
};
