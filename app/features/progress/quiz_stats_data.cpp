#include "quiz_stats_data.h"
#include "domain/quiz/accuracy.h"
#include <cmath>
#include <numeric>

static StatsDay dayOf(const DailyStatsResponse &stats) {
    const auto date = stats.statDate.date();
    return {.date = QString("%1/%2").arg(unsigned(date.month())).arg(unsigned(date.day())),
        .newCount = stats.newCount,
        .reviewCount = stats.reviewCount,
        .score = computeWeightedAccuracy(ratingsOf(stats))};
}

static int meanScore(std::span<const StatsDay> days) {
    const int sum = std::accumulate(
        days.begin(), days.end(), 0, [](int sum, const StatsDay &day) { return sum + day.score; });
    return days.empty() ? 0 : int(std::lround(double(sum) / double(days.size())));
}

/// The smallest of 1, 2, 5, 10, 20, 25, 50, 100… such that four steps reach `most`.
static int roundStep(int most) {
    for (int unit = 1;; unit *= 10)
        for (const int tenths : {10, 20, 25, 50})
            if (const int step = unit * tenths / 10; step * 10 == unit * tenths && 4 * step >= most)
                return step;
}

void QuizStatsData::setDays(QList<DailyStatsResponse> stats) {
    // on some days there was only practice, which has no score
    stats.removeIf([](const DailyStatsResponse &day) { return ratingsOf(day) == RatingCounts(); });
    std::ranges::sort(stats, {}, [](const DailyStatsResponse &day) { return day.statDate.date(); });
    days.clear();
    ratings = {0, 0, 0, 0};
    int most = 0;
    for (const DailyStatsResponse &day : stats) {
        days += dayOf(day);
        most = std::max(most, day.newCount + day.reviewCount);
        const int given[] = {day.againCount, day.hardCount, day.goodCount, day.easyCount};
        for (int i = 0; i < 4; ++i) ratings[i] += given[i];
    }
    activityStep = roundStep(most);
    activity.clear();
    for (const StatsDay &day : days)
        activity += {day.newCount / 4. / activityStep, day.reviewCount / 4. / activityStep};
    recentAccuracy = meanScore(std::span(days).last(std::min<size_t>(7, days.size())));
}

void QuizStatsData::setCards(const CardStateDistributionResponse &cards) {
    learningCards = cards.learning + cards.relearning;
    reviewCards = cards.review;
    newCards = cards.new_;
}
