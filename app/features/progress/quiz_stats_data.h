#pragma once
#include "data/api/study_api.h"

/// A day of the charts.
struct StatsDay {
    VALUE(StatsDay)
    QML_VALUE_TYPE(statsDay)
    FIELD(QString, date);  // "3/7"
    FIELD(int, newCount);
    FIELD(int, reviewCount);
    FIELD(int, score);  // of the answers, from 0 to 100
};

/// What the learner's work has come to.
struct QuizStatsData {
    VALUE(QuizStatsData)
    QML_VALUE_TYPE(quizStatsData)
    FIELD(int, totalReviewed) = 0;
    FIELD(int, streakDays) = 0;
    FIELD(int, masteredCount) = 0;
    FIELD(int, recentAccuracy) = 0;  // of the latest seven study days
    FIELD(QList<StatsDay>, days);    // on which something was studied, the latest last
    // between the lines of their chart: four steps hold the busiest day
    FIELD(int, activityStep) = 1;
    // new cards and reviews, day by day, in shares of those four steps
    FIELD(QList<qreal>, activity);
    FIELD(QList<int>, ratings);  // how often again, hard, good and easy were given
    FIELD(int, learningCards) = 0;
    FIELD(int, reviewCards) = 0;
    FIELD(int, newCards) = 0;  // not started yet

    void setDays(QList<DailyStatsResponse> stats);
    void setCards(const CardStateDistributionResponse &cards);
};
